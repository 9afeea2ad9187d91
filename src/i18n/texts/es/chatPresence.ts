/*
 * Spanish presence lines; the words around {{time}} and {{date}} are translated, the placeholder
 * names are not.
 */
import type { Texts } from '../measure.ts'

export const chatPresence: Texts['chatPresence'] = {
  typing: 'escribiendo…',
  voice: 'grabando un mensaje de voz…',
  video: 'grabando un vídeo…',
  today: 'últ. vez hoy a las {{time}}',
  yesterday: 'últ. vez ayer a las {{time}}',
  date: 'últ. vez el {{date}} a las {{time}}',
}
