import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest'

import { startService, type Service } from '../../../dev/service/index.ts'
import { createMessageWrites } from '../backend/messageWrites.ts'
import { createConversationKey, createSealer, decryptMessage } from '../crypto/index.ts'
import { createFoundation } from '../foundation.ts'
import { parsePayload } from '../payloads/index.ts'
import { createPerson, type Person } from '../testing/index.ts'
import {
  createFileSources,
  createFileUploads,
  createMediaService,
  createTransferProgresses,
} from '../transfer/index.ts'
import type { Message } from '../types.ts'
import { createOutbox } from './index.ts'

let service: Service
let directory: string
const running = new Set<Person>()
beforeAll(async () => {
  service = await startService()
  directory = mkdtempSync(join(tmpdir(), 'talvek-outbox-'))
})
afterEach(async () => {
  await Promise.all([...running].map((person) => person.kill()))
  running.clear()
})
afterAll(async () => {
  await service.close()
  rmSync(directory, { recursive: true })
})

const arrive = () => createPerson({ service, directory: join(directory, crypto.randomUUID()) }).then(start)

/** What runs on a computer from the start of the application to its end. */
async function start(person: Person) {
  running.add(person)
  const { environment, userId } = person
  const { fetch, now, backend } = environment
  const foundation = createFoundation(environment)
  const media = createMediaService(environment)
  const openSource = createFileSources({ fetch })
  const sealer = createSealer()
  const outbox = createOutbox({
    ...foundation,
    writes: createMessageWrites({ client: backend, removeMedia: media.removeExternalMedia }),
    media,
    uploadFile: createFileUploads({ media, openSource, sealer, now }),
    openSource,
    progresses: createTransferProgresses(),
    sealer,
    fetch,
    now,
  })
  const states = new Map<string, string>()
  outbox.observeOutbox((messages) => {
    for (const { id, status } of messages) states.set(id, status)
  })
  await foundation.caches.selectLocalCacheActor(userId)
  await foundation.device.ensureDeviceRegistered(userId)
  return { person, userId, backend, outbox, states, ...foundation }
}
type Computer = Awaited<ReturnType<typeof start>>

async function startChat(from: Computer, to: Computer) {
  const { data } = await from.backend
    .rpc('create_direct', { target_user_id: to.userId })
    .single<{ conversation_id: string }>()
  const chat = data!.conversation_id
  const key = createConversationKey()
  await from.keys.storeConversationKey(chat, key, from.userId)
  await from.keys.giveConversationKey(chat, key, from.userId, [from.userId, to.userId])
  return chat
}

const textOf = (sender: Computer, conversationId: string, plaintext: string): Message => ({
  id: crypto.randomUUID(),
  conversationId,
  senderId: sender.userId,
  plaintext,
  kind: 'text',
  createdAt: new Date().toISOString(),
  status: 'sending',
})

/** The chat as the other side reads it: every row, in the service's order. */
async function read(reader: Computer, chat: string) {
  const key = (await reader.keys.resolveConversationKey(chat, reader.userId))!
  const { data } = await reader.backend
    .from('messages')
    .select('id,ciphertext,nonce,aad,edited_at')
    .eq('conversation_id', chat)
    .order('created_at')
    .throwOnError()
  return data.map(({ id, edited_at, ...sealed }) => {
    const envelope = { algorithm: 'XChaCha20-Poly1305', version: 1, ...sealed } as const
    const payload = parsePayload(decryptMessage(envelope, key, { conversationId: chat, messageId: id }))
    return { id, text: payload.form === 'attachment' ? payload.attachment.label : payload.text, edited_at }
  })
}

test('a storm loses no text, doubles none and keeps their order', { timeout: 120_000 }, async () => {
  const seed = Number(process.env.STORM_SEED ?? Date.now() % 1e9)
  console.log(`STORM_SEED=${seed}`)
  const random = createRandom(seed)
  const boris = await arrive()
  let anna = await arrive()
  const chats = [await startChat(anna, boris), await startChat(anna, await arrive())]
  const written = new Map(chats.map((chat) => [chat, [] as string[]]))
  /** Being written when the application ended: nobody can say whether they were. */
  const interrupted = new Set<string>()

  const weather = () => {
    const { network } = anna.person
    network.decide(() => {
      const luck = random()
      if (luck < 0.15) return 'drop'
      if (luck < 0.3) return 'loseAnswer'
      return luck < 0.4 ? random() * 30 : 'pass'
    })
  }
  weather()
  anna.person.network.setOnline(false)

  for (let at = 0; at < 500; at += 1) {
    const chat = chats[random() < 0.8 ? 0 : 1]
    const text = `text ${at}`
    let accepted = false
    const writing = anna.outbox.enqueueMessages([textOf(anna, chat, text)]).then((queued) => {
      accepted = queued
    })
    const luck = random()
    if (luck < 0.02) {
      for (let steps = Math.floor(random() * 30); steps > 0; steps -= 1) await Promise.resolve()
      const ending = anna.person.restart()
      running.delete(anna.person)
      if (!accepted) interrupted.add(text)
      anna = await start(await ending)
      weather()
      anna.person.network.setOnline(at > 250)
    } else {
      await writing
      expect(accepted).toBe(true)
    }
    written.get(chat)!.push(text)
    if (luck > 0.97) {
      const cache = anna.caches.activeLocalCache()
      if (cache) await anna.caches.replaceLocalCache(cache)
    } else if (luck > 0.9 && at > 250) {
      anna.person.network.setOnline(random() < 0.7)
      void anna.outbox.flushOutbox(true)
    }
  }

  anna.person.network.setOnline(true)
  await vi.waitFor(
    async () => {
      await anna.outbox.flushOutbox(true)
      expect(await anna.caches.activeLocalCache()!.hasPendingOutbox()).toBe(false)
    },
    { timeout: 30_000, interval: 10 },
  )
  anna.person.network.decide(() => 'pass')
  for (const chat of chats) {
    const arrived = (await read(anna, chat)).map(({ text }) => text)
    const expected = written.get(chat)!.filter((text) => !interrupted.has(text) || arrived.includes(text))
    expect(arrived).toEqual(expected)
  }
})

/** The same numbers for the same seed. */
function createRandom(seed: number) {
  let state = seed
  return () => {
    state = (state + 0x6d2b79f5) | 0
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state)
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32
  }
}
