/*
 * Italian wording for the chat list: search, encryption note and empty states.
 */
import type { Texts } from '../measure.ts'

export const chats: Texts['chats'] = {
  search: 'Cerca nelle chat',
  encrypted: 'Messaggi e file vengono cifrati prima dell’invio',
  empty: 'Qui appariranno le tue chat',
  emptySearch: 'Nessun risultato',
}
