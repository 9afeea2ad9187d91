// Records are compared by content, so that what didn't change keeps its object and nothing redraws for it.

export function same(a: unknown, b: unknown): boolean {
  if (Object.is(a, b)) return true
  if (typeof a !== 'object' || typeof b !== 'object' || a === null || b === null) return false
  if (Array.isArray(a)) {
    return Array.isArray(b) && a.length === b.length && a.every((item, index) => same(item, b[index]))
  }
  // A field that is absent equals one that is undefined.
  const isMore = Object.entries(b).some(([name, value]) => value !== undefined && !(name in a))
  return !isMore && Object.keys(a).every((name) => same(Reflect.get(a, name), Reflect.get(b, name)))
}

/** The new list, with the old objects wherever they hold the same; the old list when nothing changed at all. */
export function keepSame<T extends { id: string }>(old: readonly T[], next: readonly T[]): readonly T[] {
  const known = new Map(old.map((item) => [item.id, item]))
  const kept = next.map((item) => {
    const before = known.get(item.id)
    return before && same(before, item) ? before : item
  })
  return kept.length === old.length && kept.every((item, index) => item === old[index]) ? old : kept
}
