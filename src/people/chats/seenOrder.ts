// A message that comes in moves its chat up, perhaps from under a pointer that is about to press: people press what
// they have seen, not what stands there since a moment.

const SEEN_AFTER_MS = 300

export type SeenOrder = ReturnType<typeof createSeenOrder>

export function createSeenOrder() {
  let orders: readonly { since: number; ids: readonly string[] }[] = []
  const seenAt = (time: number) => orders.findLastIndex(({ since }) => since <= time - SEEN_AFTER_MS)

  return {
    shows(ids: readonly string[], now: number) {
      orders = [...orders.slice(Math.max(0, seenAt(now))), { since: now, ids }]
    },
    /** Which chat a press on this row is meant for. */
    chatAt: (row: number, time: number): string | undefined => orders.at(seenAt(time))?.ids[row],
  }
}
