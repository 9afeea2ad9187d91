/*
 * Spanish wording for a sticker picker with recent, text and emoji sections and a search.
 */
import type { Texts } from '../measure.ts'

/**
 * empty describes a chat where no stickers were sent yet; noResults belongs to a search that
 * matched nothing.
 */
export const stickers: Texts['stickers'] = {
  title: 'Stickers',
  recent: 'Recientes en este chat',
  empty: 'Aquí aparecerán los stickers que envíes',
  sendError: 'Sticker no enviado',
  retry: 'Inténtalo de nuevo',
  unavailable: 'Sticker no disponible',
  message: 'Sticker',
  textTitle: 'Stickers con texto',
  emojiTitle: 'Emojis',
  search: 'Buscar stickers',
  noResults: 'No se han encontrado stickers',
  clearSearch: 'Borrar búsqueda',
  previewHint: 'Toca para enviar. Mantén pulsado para ver',
}
