const MINUTE_MS = 60_000

/** When a computer was last there; undefined when nobody knows. */
export function deviceLastSeenLabel(time: string, now: number): string | undefined {
  const seen = Date.parse(time)
  if (!(seen > 0)) return undefined
  const age = now - seen
  if (age < 1.5 * MINUTE_MS) return 'сейчас активно'
  if (age < 60 * MINUTE_MS) return `${Math.round(age / MINUTE_MS)} мин назад`
  return new Date(seen).toLocaleString()
}
