import { type ChildProcess, spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { createInterface } from 'node:readline'
import { fileURLToPath } from 'node:url'
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { Service } from '../index.ts'
import { connect, directChat, done, message, PASSWORD, register, signIn } from './person.ts'

const PART = 4_194_320
const running: ChildProcess[] = []
let directory: string

beforeAll(async () => {
  directory = await mkdtemp(join(tmpdir(), 'talvek-restart-'))
})
afterAll(async () => {
  for (const child of running) child.kill('SIGKILL')
  await rm(directory, { recursive: true, force: true })
})

function start() {
  const child = spawn(process.execPath, [fileURLToPath(new URL('../main.ts', import.meta.url))], {
    env: { ...process.env, TALVEK_SERVICE_DATA: directory, TALVEK_SERVICE_PORT: '0' },
    stdio: ['ignore', 'pipe', 'pipe', 'ipc'],
  })
  running.push(child)
  return child
}

async function started(child: ChildProcess) {
  for await (const line of createInterface({ input: child.stdout! })) {
    if (line.startsWith('TALVEK_SERVICE=')) return JSON.parse(line.slice(15)) as Service
  }
  throw new Error('The service said nothing.')
}

test(
  'killed while it writes, the service has every row it acknowledged, and an upload goes on',
  { timeout: 120_000 },
  async () => {
    const child = start()
    const service = await started(child)
    const [anna, boris] = [await register(service, 'anna'), await register(service, 'boris')]
    const chat = await directChat(anna, boris)

    const second = start()
    const [[said], status] = await Promise.all([once(second.stderr!, 'data'), once(second, 'exit')])
    expect(String(said)).toContain(`process ${child.pid}`)
    expect(status).toEqual([1, null])

    const file = {
      scope: 'attachment',
      conversationId: chat,
      messageId: crypto.randomUUID(),
      mediaKind: 'document',
    }
    const body = { action: 'prepare-upload', ...file, byteSize: PART + 1 }
    const plan = await done(anna.client.functions.invoke('media-access', { body }))
    const first = await fetch(plan.uploadUrls[0], { method: 'PUT', body: new Uint8Array(PART) })
    expect(first.status).toBe(200)

    const acknowledged: string[] = []
    const writers = Array.from({ length: 8 }, async () => {
      for (;;) {
        const row = message(anna, chat)
        const { error } = await anna.client.from('messages').insert(row)
        if (error) return
        if (acknowledged.push(row.id) === 100) child.kill('SIGKILL')
      }
    })
    await Promise.all(writers)

    const next = start()
    const again = await started(next)
    expect(again.publicKey).toBe(service.publicKey)
    const client = connect(again)
    await signIn(client, 'anna', PASSWORD)
    const kept = new Set((await done(client.from('messages').select('id'))).map(({ id }) => id))
    expect(acknowledged.filter((id) => !kept.has(id))).toEqual([])

    const resumed = await done(client.functions.invoke('media-access', { body }))
    await fetch(resumed.uploadUrls[1], { method: 'PUT', body: new Uint8Array(1) })
    const complete = { action: 'complete-upload', path: resumed.path }
    expect(await done(client.functions.invoke('media-access', { body: complete }))).toEqual({ ok: true })

    next.send('stop')
    expect(await once(next, 'exit')).toEqual([0, null])
  },
)
