/*
 * Puts the time somebody was last there into words, by the calendar of this computer's time zone:
 * today, yesterday, or a date that names the year only when it is another one.
 */
import type { Translate } from '../../i18n/index.ts'

/** Older times come from devices that were never really there. */
const EARLIEST = Date.UTC(2000, 0, 1)
const DAY_MS = 24 * 60 * 60_000

export function lastSeenLabel(
  lastSeenAt: string | undefined,
  language: string,
  t: Translate,
  now: number = Date.now(),
): string {
  // A missing or unreadable time becomes NaN, which passes through `Math.min`; a time in the
  // future is cut to now.
  const seen = Math.min(Date.parse(lastSeenAt ?? ''), now)
  // Written as a negation because every comparison with NaN is false; `seen < EARLIEST` would let
  // it through.
  if (!(seen >= EARLIEST)) return t('chat.offline')
  const format = (options: Intl.DateTimeFormatOptions) =>
    new Intl.DateTimeFormat(language, options).format(seen)
  const time = format({ hour: '2-digit', minute: '2-digit', hourCycle: 'h23' })
  const dayOf = (moment: number) => new Date(moment).toDateString()
  if (dayOf(seen) === dayOf(now)) return t('chatPresence.today', { time })
  // Noon, so that a change of the clocks never skips a day.
  const yesterday = new Date(now).setHours(12, 0, 0, 0) - DAY_MS
  if (dayOf(seen) === dayOf(yesterday)) return t('chatPresence.yesterday', { time })
  const isThisYear = new Date(seen).getFullYear() === new Date(now).getFullYear()
  const date = format({ day: 'numeric', month: 'short', year: isThisYear ? undefined : 'numeric' })
  return t('chatPresence.date', { date, time })
}
