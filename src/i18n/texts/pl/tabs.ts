/*
 * Polish labels for the chats, people and profile tabs.
 */
import type { Texts } from '../measure.ts'

export const tabs: Texts['tabs'] = {
  chats: 'Czaty',
  people: 'Ludzie',
  profile: 'Profil',
}
