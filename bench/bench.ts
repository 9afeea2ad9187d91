/** One promised figure. `ratio = measured / reference` must not exceed `atMost`. */
export type Bench = {
  name: string
  /** The promise in words. */
  limit: string
  run(): Promise<{
    measured: number
    reference: number
    unit: string
    atMost: number
    /** What the measured figure is made of. */
    made?: string[]
  }>
}

export function median(values: readonly number[]) {
  const sorted = values.toSorted((a, b) => a - b)
  const middle = sorted.length >> 1
  return sorted.length % 2 ? sorted[middle] : (sorted[middle - 1] + sorted[middle]) / 2
}
