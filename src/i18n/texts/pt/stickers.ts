/*
 * Portuguese texts for picking, searching and sending stickers.
 */
import type { Texts } from '../measure.ts'

/**
 * An empty recent list and a search without results are told apart. The preview hint names two
 * gestures: tap sends, hold previews.
 */
export const stickers: Texts['stickers'] = {
  title: 'Stickers',
  recent: 'Recentes nesta conversa',
  empty: 'Os stickers que enviar aparecerão aqui',
  sendError: 'Sticker não enviado',
  retry: 'Tente novamente',
  unavailable: 'Sticker indisponível',
  message: 'Sticker',
  textTitle: 'Stickers com texto',
  emojiTitle: 'Emojis',
  search: 'Pesquisar stickers',
  noResults: 'Nenhum sticker encontrado',
  clearSearch: 'Limpar pesquisa',
  previewHint: 'Toque para enviar. Mantenha premido para ver',
}
