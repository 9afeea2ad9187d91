/*
 * Gives the German wording for typing, recording and last-seen times.
 */
import type { Texts } from '../measure.ts'

/**
 * Only date needs {{date}} beside {{time}}.
 */
export const chatPresence: Texts['chatPresence'] = {
  typing: 'schreibt…',
  voice: 'nimmt eine Sprachnachricht auf…',
  video: 'nimmt ein Video auf…',
  today: 'zuletzt heute um {{time}} online',
  yesterday: 'zuletzt gestern um {{time}} online',
  date: 'zuletzt am {{date}} um {{time}} online',
}
