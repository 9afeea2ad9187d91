/*
 * Gives the German wording of the sticker picker, its search and its errors.
 */
import type { Texts } from '../measure.ts'

/**
 * empty speaks of stickers not yet sent, noResults of a search without matches.
 */
export const stickers: Texts['stickers'] = {
  title: 'Sticker',
  recent: 'Zuletzt in diesem Chat',
  empty: 'Hier erscheinen Sticker, die du sendest',
  sendError: 'Sticker nicht gesendet',
  retry: 'Bitte versuche es erneut',
  unavailable: 'Sticker nicht verfügbar',
  message: 'Sticker',
  textTitle: 'Sticker mit Text',
  emojiTitle: 'Emojis',
  search: 'Sticker suchen',
  noResults: 'Keine Sticker gefunden',
  clearSearch: 'Suche löschen',
  previewHint: 'Zum Senden tippen. Für die Vorschau gedrückt halten',
}
