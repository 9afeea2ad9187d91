/**
 * Russian headings for the emoji groups; the keys name the groups, whatever the language.
 */
export const emojiPicker = {
  faces: 'Лица и эмоции',
  people: 'Люди и жесты',
  nature: 'Животные и природа',
  food: 'Еда и напитки',
  travel: 'Путешествия и места',
  activity: 'Занятия',
  objects: 'Предметы',
  symbols: 'Символы',
  flags: 'Флаги',
}
