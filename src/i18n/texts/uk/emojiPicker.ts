/*
 * Ukrainian headings for the emoji groups; only the values are translated, the keys stay English.
 */
import type { Texts } from '../measure.ts'

export const emojiPicker: Texts['emojiPicker'] = {
  faces: 'Обличчя та емоції',
  people: 'Люди та жести',
  nature: 'Тварини та природа',
  food: 'Їжа та напої',
  travel: 'Подорожі та місця',
  activity: 'Заняття',
  objects: 'Предмети',
  symbols: 'Символи',
  flags: 'Прапори',
}
