/*
 * Italian wording for what a chat partner is doing now or when they were last seen.
 */
import type { Texts } from '../measure.ts'

/**
 * `date` needs both `{{date}}` and `{{time}}`.
 */
export const chatPresence: Texts['chatPresence'] = {
  typing: 'sta scrivendo…',
  voice: 'sta registrando un vocale…',
  video: 'sta registrando un video…',
  today: 'ultimo accesso oggi alle {{time}}',
  yesterday: 'ultimo accesso ieri alle {{time}}',
  date: 'ultimo accesso {{date}} alle {{time}}',
}
