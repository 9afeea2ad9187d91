/*
 * Sends one large document from Anna's computer, ends her application midway and lets the
 * restarted one finish. The number of PUT requests shows that the upload went on instead of
 * starting over, and a sampled byte count shows that the file was never held whole. Boris then
 * downloads it, and the text at the start of each MiB tells whether the parts are in their places.
 */
import { mkdtempSync, openAsBlob, rmSync } from 'node:fs'
import { open } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'

import { startService, type Service } from '../../../dev/service/index.ts'
import { createConversationKey } from '../crypto/index.ts'
import { createFoundation } from '../foundation.ts'
import { createPerson, type Person } from '../testing/index.ts'
import type { Attachment, Message } from '../types.ts'

const MIB = 1024 ** 2
/** A gigabyte takes a minute. This is more than may be in memory, so that whoever holds it whole is found out. */
const SIZE = Number(process.env.LARGE_FILE_MB ?? 130) * MIB + 5
/**
 * Less than the default 130 MiB, so a whole copy in memory fails the test. LARGE_FILE_MB has to
 * stay above 100 for this to prove anything.
 */
const IN_MEMORY = 100 * MIB

let service: Service
let directory: string
beforeAll(async () => {
  service = await startService()
  directory = mkdtempSync(join(tmpdir(), 'talvek-large-'))
})
afterAll(async () => {
  await service.close()
  rmSync(directory, { recursive: true })
})

async function start(person: Person) {
  const foundation = createFoundation(person.environment)
  await foundation.caches.selectLocalCacheActor(person.userId)
  await foundation.device.ensureDeviceRegistered(person.userId)
  return { ...foundation, ...foundation.service!, person, userId: person.userId }
}

test(
  'a large document is sent from disk, goes on after a kill, and is opened, with few chunks in memory',
  { timeout: 900_000 },
  async () => {
    const [anna, boris] = await Promise.all(
      ['a', 'b'].map(async (name) =>
        start(await createPerson({ service, directory: join(directory, name) })),
      ),
    )
    const { data } = await anna.client
      .rpc('create_direct', { target_user_id: boris.userId })
      .single<{ conversation_id: string }>()
    const chat = data!.conversation_id
    const key = createConversationKey()
    // The key is only kept on Anna's computer here. Boris gets it by hand, in the download request
    // below.
    await anna.keys.storeConversationKey(chat, key)
    const original = join(directory, 'original')
    await writePattern(original)
    // The blob is backed by the file on disk, so making it doesn't read the contents into memory.
    const localUri = URL.createObjectURL(await openAsBlob(original))
    const memory = watchMemory()

    const id = crypto.randomUUID()
    const attachment: Attachment = {
      id,
      kind: 'document',
      mimeType: 'application/zip',
      fileName: 'archive.zip',
      fileChunks: { version: 1, chunkSize: 4194304 },
      size: SIZE,
      localUri,
    }
    const message: Message = {
      id,
      conversationId: chat,
      senderId: anna.userId,
      plaintext: 'Документ',
      kind: 'document',
      createdAt: new Date().toISOString(),
      status: 'sending',
      attachment,
    }
    const putsOf = ({ network }: Person) => network.seen.filter(({ method }) => method === 'PUT').length
    await anna.outbox.enqueueMessages([message])
    // With the third PUT the upload is well under way, yet far from its end: the default size
    // makes 33 chunks.
    await vi.waitFor(() => expect(putsOf(anna.person)).toBeGreaterThan(2), { timeout: 600_000 })
    const again = await start(await anna.person.restart())
    await again.outbox.flushOutbox(true)
    const chunks = Math.ceil(SIZE / (4 * MIB))
    expect(putsOf(again.person)).toBeLessThan(chunks)
    // One PUT more than there are chunks is allowed, for a chunk that was on its way when the
    // application ended and has to go again.
    expect(putsOf(again.person) + putsOf(anna.person)).toBeLessThanOrEqual(chunks + 1)

    const [sent] = await again.caches.activeLocalCache()!.page(chat)
    expect(sent.status).toBe('sent')
    const cache = boris.caches.activeLocalCache()!
    const request = { cache, room: chat, id, attachment: sent.attachment!, key }
    await expectPattern(boris.person.environment.fetch, await boris.downloadFile(request))
    expect(memory.most()).toBeLessThan(IN_MEMORY)
    await Promise.all([again.person.kill(), boris.person.kill()])
  },
)

/** Every MiB begins with its own number. */
async function writePattern(path: string) {
  const file = await open(path, 'w')
  // Sets the full length first; what the loop doesn't write reads as zeros.
  await file.truncate(SIZE)
  // At the default size the last round begins at 130 MiB with 5 bytes left, so the text is cut to
  // "part " and the file keeps its length.
  for (let at = 0; at < SIZE; at += MIB)
    await file.write(Buffer.from(`part ${at}`.slice(0, SIZE - at)), 0, null, at)
  await file.close()
}
async function expectPattern(fetch: typeof globalThis.fetch, uri: string) {
  for (let at = 0; at < SIZE; at += MIB) {
    const expected = `part ${at}`.slice(0, SIZE - at)
    // The end of a range is inclusive: "part 0" has 6 bytes and is asked for as 0-5.
    const range = { Range: `bytes=${at}-${at + expected.length - 1}` }
    expect(await (await fetch(uri, { headers: range })).text()).toBe(expected)
  }
}

/**
 * Measures growth since this call, looking every 20 ms at the bytes in array buffers, which
 * include Node's buffers. Asking for the result stops the timer, so ask once, at the end.
 */
function watchMemory() {
  const before = process.memoryUsage().arrayBuffers
  let most = 0
  const look = () => void (most = Math.max(most, process.memoryUsage().arrayBuffers - before))
  const timer = setInterval(look, 20)
  return {
    most() {
      clearInterval(timer)
      return most
    },
  }
}
