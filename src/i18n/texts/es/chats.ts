/*
 * Spanish chat-list wording; empty means no chats yet, emptySearch no matches.
 */
import type { Texts } from '../measure.ts'

export const chats: Texts['chats'] = {
  search: 'Buscar en los chats',
  encrypted: 'Los mensajes y archivos se cifran antes de enviarse',
  empty: 'Aquí aparecerán tus chats',
  emptySearch: 'No hay resultados',
}
