/*
 * Gives the German wording of the chat list and its search.
 */
import type { Texts } from '../measure.ts'

export const chats: Texts['chats'] = {
  search: 'Chats durchsuchen',
  encrypted: 'Nachrichten und Dateien werden vor dem Senden verschlüsselt',
  empty: 'Hier erscheinen deine Chats',
  emptySearch: 'Nichts gefunden',
}
