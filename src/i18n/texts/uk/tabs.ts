import type { Texts } from '../index.ts'

export const tabs: Texts['tabs'] = {
  chats: 'Чати',
  people: 'Люди',
  profile: 'Профіль',
}
