import { type ChildProcess, fork } from 'node:child_process'
import { existsSync } from 'node:fs'
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout as wait } from 'node:timers/promises'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { openDatabase } from '../index.ts'

let directory: string
const children: ChildProcess[] = []
beforeEach(async () => {
  directory = await mkdtemp(join(tmpdir(), 'talvek-'))
})
afterEach(async () => {
  for (const child of children.splice(0)) child.kill('SIGKILL')
  await rm(directory, { recursive: true })
})

/** Another process that writes rows one after another and tells of each that the database has taken. */
function startWriter() {
  const child = fork(new URL('./writer.ts', import.meta.url), [directory], { execArgv: [] })
  children.push(child)
  let acknowledged = 0
  const until = (count: number) =>
    new Promise<void>((resolve, reject) => {
      child.on('message', (number: number) => {
        acknowledged = number
        if (number === count) resolve()
      })
      child.on('exit', () => reject(new Error('The writer stopped.')))
    })
  // on a busy machine its last words are read after its end
  const died = Promise.all(
    ['exit', 'disconnect'].map((end) => new Promise((resolve) => child.on(end, resolve))),
  )
  return { child, until, died, acknowledged: () => acknowledged }
}

test('a folder in use is refused, a killed process leaves it free and whole', async () => {
  const first = startWriter()
  while (!existsSync(join(directory, 'postgres.new', 'PG_VERSION'))) await wait(5)
  first.child.kill('SIGKILL')
  await first.died

  let expected = 0
  for (let round = 1; round <= 3; round++) {
    const writer = startWriter()
    await writer.until(20)
    if (round === 1) {
      await expect(openDatabase({ directory })).rejects.toThrow(`in use by process ${writer.child.pid}:`)
    }
    writer.child.kill('SIGKILL')
    await writer.died
    expected += writer.acknowledged()
  }
  const database = await openDatabase({ directory })
  const [row] = await database.query<{ count: number }>('select count(*) from private.attempts')
  // the last one of each round may have been taken without an answer
  expect(row.count).toBeGreaterThanOrEqual(expected)
  expect(row.count).toBeLessThanOrEqual(expected + 3)
  await database.close()
  await (await openDatabase({ directory })).close()
}, 120_000)

test('no refused query wears the database out, and none that is too much for it reaches it', async () => {
  const { query, close } = await openDatabase({})
  for (let count = 0; count < 13_000; count++) await query('nonsense').catch(() => {})
  await expect(query('nonsense')).rejects.toMatchObject({ code: '42601' })

  const nested = `${'['.repeat(20_000)}${']'.repeat(20_000)}`
  await expect(query('select $1::json', [nested])).rejects.toMatchObject({ code: '54001' })
  await expect(query(`select '${nested}'::json`)).rejects.toMatchObject({ code: '54001' })
  expect(await query('select 1 as alive')).toEqual([{ alive: 1 }])
  await close()
}, 120_000)
