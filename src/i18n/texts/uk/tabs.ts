/*
 * Ukrainian labels for the tabs, typed by `Texts['tabs']`.
 */
import type { Texts } from '../measure.ts'

export const tabs: Texts['tabs'] = {
  chats: 'Чати',
  people: 'Люди',
  profile: 'Профіль',
}
