import type { Texts } from '../index.ts'

export const tabs: Texts['tabs'] = {
  chats: 'Sohbetler',
  people: 'Kişiler',
  profile: 'Profil',
}
