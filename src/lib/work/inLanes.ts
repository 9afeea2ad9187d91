/** Works through a list with a few items under way at once; the first failure ends it. */
export async function inLanes<T>(items: readonly T[], width: number, work: (item: T) => Promise<void>) {
  let next = 0
  async function lane() {
    while (next < items.length) await work(items[next++])
  }
  try {
    await Promise.all(Array.from({ length: Math.min(width, items.length) }, lane))
  } finally {
    next = items.length
  }
}
