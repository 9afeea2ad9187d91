import type { Texts } from '../index.ts'

export const tabs: Texts['tabs'] = {
  chats: 'Chat',
  people: 'Persone',
  profile: 'Profilo',
}
