/** When somebody was last there, as far as that is known: a computer that nobody looks at is marked with 1970. */
export function lastActive(time: string | undefined, language: string): string | undefined {
  const moment = Date.parse(time ?? '')
  if (!(moment > 0)) return undefined
  return new Date(moment).toLocaleString(language, {
    day: '2-digit',
    month: 'short',
    hour: '2-digit',
    minute: '2-digit',
  })
}
