/*
 * French labels for the chats, people and profile tabs.
 */
import type { Texts } from '../measure.ts'

export const tabs: Texts['tabs'] = {
  chats: 'Discussions',
  people: 'Personnes',
  profile: 'Profil',
}
