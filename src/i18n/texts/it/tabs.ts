/*
 * Italian labels for the chats, people and profile tabs.
 */
import type { Texts } from '../measure.ts'

export const tabs: Texts['tabs'] = {
  chats: 'Chat',
  people: 'Persone',
  profile: 'Profilo',
}
