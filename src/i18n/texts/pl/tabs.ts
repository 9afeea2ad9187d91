import type { Texts } from '../index.ts'

export const tabs: Texts['tabs'] = {
  chats: 'Czaty',
  people: 'Ludzie',
  profile: 'Profil',
}
