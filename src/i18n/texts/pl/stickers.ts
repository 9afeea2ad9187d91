/*
 * Polish wording for the sticker picker: its sections, search, sending errors and the preview
 * hint.
 */
import type { Texts } from '../measure.ts'

/**
 * `previewHint` describes two gestures: a tap sends, a hold previews.
 */
export const stickers: Texts['stickers'] = {
  title: 'Naklejki',
  recent: 'Ostatnie w tym czacie',
  empty: 'Tutaj pojawią się wysłane naklejki',
  sendError: 'Nie wysłano naklejki',
  retry: 'Spróbuj ponownie',
  unavailable: 'Naklejka niedostępna',
  message: 'Naklejka',
  textTitle: 'Naklejki z tekstem',
  emojiTitle: 'Emoji',
  search: 'Szukaj naklejek',
  noResults: 'Nie znaleziono naklejek',
  clearSearch: 'Wyczyść wyszukiwanie',
  previewHint: 'Naciśnij, aby wysłać. Przytrzymaj, aby zobaczyć podgląd',
}
