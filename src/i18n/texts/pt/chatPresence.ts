/*
 * Portuguese status lines for typing, recording and last seen; {{time}} and {{date}} keep their
 * names.
 */
import type { Texts } from '../measure.ts'

export const chatPresence: Texts['chatPresence'] = {
  typing: 'a escrever…',
  voice: 'a gravar uma mensagem de voz…',
  video: 'a gravar um vídeo…',
  today: 'visto hoje às {{time}}',
  yesterday: 'visto ontem às {{time}}',
  date: 'visto em {{date}} às {{time}}',
}
