/*
 * Polish wording for live activity and last-seen times.
 */
import type { Texts } from '../measure.ts'

/**
 * A `{{time}}` of 14:05 makes `today` end in “o 14:05”.
 */
export const chatPresence: Texts['chatPresence'] = {
  typing: 'pisze…',
  voice: 'nagrywa wiadomość głosową…',
  video: 'nagrywa wideo…',
  today: 'ostatnio online dziś o {{time}}',
  yesterday: 'ostatnio online wczoraj o {{time}}',
  date: 'ostatnio online {{date}} o {{time}}',
}
