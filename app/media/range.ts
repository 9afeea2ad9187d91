export type Range = { first: number; last: number }

/** One range of bytes out of `size`, ends included; undefined when it can't be served. */
export function parseRange(header: string, size: number): Range | undefined {
  const [, start, end] = /^bytes=(\d*)-(\d*)$/.exec(header) ?? []
  if (!start && !end) return undefined
  const first = start ? Number(start) : Math.max(0, size - Number(end))
  const last = start && end ? Math.min(Number(end), size - 1) : size - 1
  return first <= last ? { first, last } : undefined
}
