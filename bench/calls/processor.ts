/*
 * Reads the processor time of the browser's processes before and after a wait, and divides the
 * growth by the time that really passed.
 */
import type { Page } from 'playwright-core'

/** Cores that a window's processes keep busy, all together, for so long. */
export async function coresOf(page: Page, ms: number): Promise<number> {
  const session = await page.context().browser()!.newBrowserCDPSession()
  async function read() {
    const { processInfo } = await session.send('SystemInfo.getProcessInfo')
    return { at: performance.now(), times: new Map(processInfo.map(({ id, cpuTime }) => [id, cpuTime])) }
  }
  const before = await read()
  await new Promise((resolve) => setTimeout(resolve, ms))
  const after = await read()
  await session.detach()
  // A process that began meanwhile counts from 0. 5 s of processor time within 10,000 ms make 1000
  // * 5 / 10000 = 0.5 cores.
  const seconds = [...after.times].reduce((sum, [id, time]) => sum + time - (before.times.get(id) ?? 0), 0)
  return (1000 * seconds) / (after.at - before.at)
}
