import type { Texts } from '../index.ts'

export const chatPresence: Texts['chatPresence'] = {
  typing: 'schreibt…',
  voice: 'nimmt eine Sprachnachricht auf…',
  video: 'nimmt ein Video auf…',
  today: 'zuletzt online heute um {{time}}',
  yesterday: 'zuletzt online gestern um {{time}}',
  date: 'zuletzt online am {{date}} um {{time}}',
}
