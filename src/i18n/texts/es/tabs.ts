/*
 * Spanish labels for three tabs, kept to one word each.
 */
import type { Texts } from '../measure.ts'

export const tabs: Texts['tabs'] = {
  chats: 'Chats',
  people: 'Personas',
  profile: 'Perfil',
}
