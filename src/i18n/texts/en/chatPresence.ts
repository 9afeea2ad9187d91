/*
 * English presence lines; {{time}} and {{date}} are placeholders that must keep their exact
 * spelling.
 */
import type { Texts } from '../measure.ts'

export const chatPresence: Texts['chatPresence'] = {
  typing: 'typing…',
  voice: 'recording a voice message…',
  video: 'recording a video…',
  today: 'last seen today at {{time}}',
  yesterday: 'last seen yesterday at {{time}}',
  date: 'last seen {{date}} at {{time}}',
}
