/*
 * Wording for the chat list's search, encryption note and empty states.
 */
import type { Texts } from '../measure.ts'

export const chats: Texts['chats'] = {
  search: 'Szukaj w czatach',
  encrypted: 'Messages and files are encrypted before sending',
  empty: 'Your chats will appear here',
  emptySearch: 'Nothing found',
}
