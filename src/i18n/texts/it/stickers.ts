/*
 * Italian wording for the sticker picker: recent stickers, search, failures and the preview hint.
 */
import type { Texts } from '../measure.ts'

/**
 * `noResults` answers a search, while `empty` speaks of stickers not yet sent.
 */
export const stickers: Texts['stickers'] = {
  title: 'Sticker',
  recent: 'Recenti in questa chat',
  empty: 'Qui appariranno gli sticker che invii',
  sendError: 'Sticker non inviato',
  retry: 'Riprova',
  unavailable: 'Sticker non disponibile',
  message: 'Sticker',
  textTitle: 'Sticker con testo',
  emojiTitle: 'Emoji',
  search: 'Cerca sticker',
  noResults: 'Nessuno sticker trovato',
  clearSearch: 'Cancella ricerca',
  previewHint: 'Tocca per inviare. Tieni premuto per l’anteprima',
}
