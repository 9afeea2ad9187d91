/** The old object as long as it says the same: whoever shows it need not draw it again. */
export const keepOld = <T>(old: T, now: T): T => (JSON.stringify(old) === JSON.stringify(now) ? old : now)

/** The same for each entry of a list, and for the list. */
export function keepSame<T extends { id: string }>(before: readonly T[], now: readonly T[]): readonly T[] {
  const known = new Map(before.map((entry) => [entry.id, entry]))
  const entries = now.map((entry) => keepOld(known.get(entry.id) ?? entry, entry))
  return entries.length === before.length && entries.every((entry, at) => entry === before[at])
    ? before
    : entries
}
