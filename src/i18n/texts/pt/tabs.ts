/*
 * Portuguese names for the chats, people and profile tabs.
 */
import type { Texts } from '../measure.ts'

export const tabs: Texts['tabs'] = {
  chats: 'Conversas',
  people: 'Pessoas',
  profile: 'Perfil',
}
