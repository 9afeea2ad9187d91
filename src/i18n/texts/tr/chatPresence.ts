/*
 * Turkish status lines; {{time}} stands without a case suffix, which would vary with the number.
 */
import type { Texts } from '../measure.ts'

export const chatPresence: Texts['chatPresence'] = {
  typing: 'yazıyor…',
  voice: 'sesli mesaj kaydediyor…',
  video: 'video kaydediyor…',
  today: 'son görülme bugün {{time}}',
  yesterday: 'son görülme dün {{time}}',
  date: 'son görülme {{date}} {{time}}',
}
