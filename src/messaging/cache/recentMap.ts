/** A map that forgets what was set longest ago. */
export function createRecentMap<T>(limit: number) {
  const entries = new Map<string, T>()
  return {
    get: (key: string) => entries.get(key),
    has: (key: string) => entries.has(key),
    set(key: string, value: T) {
      // Overwriting alone would keep a key's old place; deleting it first moves it to the end.
      // With limit 2, setting a, b, a, c drops b.
      entries.delete(key)
      entries.set(key, value)
      if (entries.size > limit) entries.delete(entries.keys().next().value!)
    },
    delete: (key: string) => entries.delete(key),
    clear: () => entries.clear(),
    entries: () => entries.entries(),
  }
}
