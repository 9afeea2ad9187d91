/*
 * Ukrainian status lines for typing, recording and last seen; placeholders keep their names.
 */
import type { Texts } from '../measure.ts'

export const chatPresence: Texts['chatPresence'] = {
  typing: 'пише…',
  voice: 'записує голосове…',
  video: 'записує відео…',
  today: 'був(ла) сьогодні о {{time}}',
  yesterday: 'був(ла) вчора о {{time}}',
  date: 'був(ла) {{date}} о {{time}}',
}
