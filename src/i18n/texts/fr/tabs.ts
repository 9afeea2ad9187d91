import type { Texts } from '../index.ts'

export const tabs: Texts['tabs'] = {
  chats: 'Discussions',
  people: 'Personnes',
  profile: 'Profil',
}
