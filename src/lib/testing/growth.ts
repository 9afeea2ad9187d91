const TIMES = 16
const RUNS = 5
const LEAST_MICROSECONDS = 1000

/**
 * Whether the work of `search` grows with its text, not with the square of it. What others do on the machine doesn't
 * count, and neither does the machine's own speed.
 */
export function growsWithText(
  search: (text: string) => unknown,
  textOf: (length: number) => string,
  length = 2_000,
): boolean {
  const work = (text: string) => {
    let least = Infinity
    for (let run = 0; run < RUNS; run++) {
      const before = process.threadCpuUsage()
      search(text)
      const { user, system } = process.threadCpuUsage(before)
      least = Math.min(least, user + system)
    }
    return least
  }
  const [short, long] = [work(textOf(length)), work(textOf(TIMES * length))]
  return long < 4 * TIMES * Math.max(short, LEAST_MICROSECONDS)
}
