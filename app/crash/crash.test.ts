/*
 * Lets a separate process write to the cache and the secure store, kills it at a random moment,
 * and checks that what it had reported is still there. Five rounds share one directory, so each
 * round also starts from what the last kill left behind. The highest reported numbers are carried
 * along in `last`.
 */
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { startCache } from '../cache/index.ts'

const writer = new URL('./writer.ts', import.meta.url).pathname

test('a kill at any moment costs nothing that was answered and leaves no half batch', async () => {
  const directory = mkdtempSync(join(tmpdir(), 'talvek-crash-'))
  const last = { batch: -1, secret: -1 }

  for (let round = 0; round < 5; round++) {
    // Starts above both counters: after batch 7 and secret 12 the next round begins at 13. The -1
    // makes the first one begin at 0.
    const from = Math.max(last.batch, last.secret) + 1
    const running = spawn(process.execPath, [writer, directory, String(from)], {
      stdio: ['ignore', 'pipe', 'inherit'],
    })
    let output = ''
    running.stdout.on('data', (text) => (output += text))
    // Waits for one report of each kind, so that the kill hits a writer in full swing.
    while (!output.includes('batch') || !output.includes('secret')) await once(running.stdout, 'data')
    const delay = Math.random() * 150
    await new Promise((resolve) => setTimeout(resolve, delay))
    running.kill('SIGKILL')
    // 'close' comes after the output has ended, so `output` holds each report that got through.
    await once(running, 'close')
    // The line break is required, or a report cut short, 12 instead of 123, would count.
    for (const [, what, count] of output.matchAll(/^(batch|secret) (\d+)\n/gm))
      last[what as keyof typeof last] = Number(count)

    const moment = `round ${round}, killed after ${delay} ms`
    const cache = startCache({ directory })
    const token = String(await cache.request({ op: 'open', actor: 'a'.repeat(64) }))
    const rows = (await cache.request({ op: 'all', token, statement: 'outbox', params: [] })) as {
      data: string
    }[]
    const sizes = Map.groupBy(rows, ({ data }) => JSON.parse(data).batch as number)
    expect(
      [...sizes.values()].every((batch) => batch.length === 50),
      moment,
    ).toBe(true)
    // A batch may be stored while its report was cut off, so more than reported is fine and less
    // isn't.
    expect(Math.max(...sizes.keys()), moment).toBeGreaterThanOrEqual(last.batch)
    await cache.stop()

    const secrets: Record<string, string> = JSON.parse(
      readFileSync(join(directory, 'secure-store.json'), 'utf8'),
    )
    if (last.secret >= 0)
      for (const name of ['a', 'b']) {
        // Names repeat after 100 counts: secret 123 is looked up as `a23` and `b23`.
        const value = Buffer.from(secrets[`${name}${last.secret % 100}`], 'base64').toString()
        expect(Number.parseInt(value, 10), moment).toBeGreaterThanOrEqual(last.secret)
      }
  }
  rmSync(directory, { recursive: true })
}, 60_000)
