import type { Texts } from '../index.ts'

export const tabs: Texts['tabs'] = {
  chats: 'Chats',
  people: 'Leute',
  profile: 'Profil',
}
