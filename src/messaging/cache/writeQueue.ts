import type { CacheWrite } from '../../lib/bridge.ts'
import type { CacheDriver } from './driver.ts'

/** The shell takes more; smaller batches let reads through between them. */
const BATCH = 200

export type WriteQueue = ReturnType<typeof createWriteQueue>

/** Writes run one after another, so that each sees what the one before it left. Reads run beside them. */
export function createWriteQueue({ driver }: { driver: CacheDriver }) {
  let valid = true
  let last: Promise<unknown> = Promise.resolve()
  let closing: Promise<void> | undefined

  function check() {
    if (!valid) throw new Error('cache_session_changed')
  }

  async function end() {
    valid = false
    await last
  }

  return {
    isValid: () => valid,
    check,

    /** The caller learns of its own failure only; whatever comes later still runs. */
    async mutate<T>(work: () => Promise<T>): Promise<T> {
      check()
      const run = last.then(() => {
        check()
        return work()
      })
      last = run.catch(() => {})
      return run
    },

    /** Part by part; `before` may stop it between two parts. */
    async writeAll(writes: readonly CacheWrite[], before: () => void = check) {
      for (let at = 0; at < writes.length; at += BATCH) {
        before()
        await driver.batch(writes.slice(at, at + BATCH))
      }
    },

    /** Lets nothing more in, and waits for what is under way. */
    end,

    close(remove: boolean): Promise<void> {
      closing ??= end().then(async () => {
        await driver.close(remove)
      })
      return closing
    },
  }
}
