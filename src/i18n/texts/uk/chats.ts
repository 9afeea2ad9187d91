/*
 * Ukrainian texts for chat search, the encryption note and empty lists.
 */
import type { Texts } from '../measure.ts'

export const chats: Texts['chats'] = {
  search: 'Пошук у чатах',
  encrypted: 'Повідомлення й файли шифруються перед надсиланням',
  empty: 'Тут з’являться ваші чати',
  emptySearch: 'Нічого не знайдено',
}
