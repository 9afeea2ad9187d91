/*
 * Drives the outbox from end to end: simulated people, each with a network and a disk of their
 * own, send through one service that is shared by the tests, and the rows that arrive are read
 * back and opened. The tests cut the network, restart the application or take files away, then
 * compare those rows with the statuses the sender was told. A restart yields a new person and a
 * new foundation, so the computer it returns has to replace the old one.
 */
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest'

import { startService, type Service } from '../../../dev/service/index.ts'
import { createConversationKey, decryptMessage, encryptMessage, fromUtf8 } from '../crypto/index.ts'
import { createFoundation } from '../foundation.ts'
import { parsePayload } from '../payloads/index.ts'
import { createPerson, createRandom, type Person } from '../testing/index.ts'
import type { Attachment, Message } from '../types.ts'

let service: Service
let directory: string
/**
 * Whoever is in here is killed after the test. A restart swaps the old person for the new one, so
 * that only the living are killed.
 */
const running = new Set<Person>()
beforeAll(async () => {
  service = await startService()
  directory = mkdtempSync(join(tmpdir(), 'talvek-outbox-'))
})
// Runs before the service closes and the directory is removed, so no application is still using
// either of them.
afterEach(async () => {
  await Promise.all([...running].map((person) => person.kill()))
  running.clear()
})
afterAll(async () => {
  await service.close()
  rmSync(directory, { recursive: true })
})

/**
 * A directory of its own for each arrival keeps the stored data of people and tests apart.
 */
const arrive = () => createPerson({ service, directory: join(directory, crypto.randomUUID()) }).then(start)

/** What runs on a computer from the start of the application to its end. */
async function start(person: Person) {
  running.add(person)
  const { environment, userId } = person
  const foundation = createFoundation(environment)
  const { outbox } = foundation.service!
  const states = new Map<string, string>()
  // Keeps the latest status of each message. The map is new with each start, so after a restart it
  // holds only what the new run has reported.
  outbox.observeOutbox((messages) => {
    for (const { id, status } of messages) states.set(id, status)
  })
  await foundation.caches.selectLocalCacheActor(userId)
  await foundation.device.ensureDeviceRegistered(userId)
  return {
    ...foundation,
    ...foundation.service!,
    person,
    userId,
    backend: environment.backend,
    outbox,
    states,
  }
}
async function restart({ person }: Computer) {
  running.delete(person)
  return start(await person.restart())
}
/**
 * Repeats the check until it stops throwing. Sending goes on in the background after a message is
 * queued, so its statuses can't be expected at once.
 */
const soon = (check: () => void) => vi.waitFor(check, { timeout: 15_000, interval: 10 })

type Computer = Awaited<ReturnType<typeof start>>

/**
 * Does by hand what opening a chat takes: the service makes the chat, the key is kept on the first
 * computer, and then wrapped for the devices of both people. Without the last step the other side
 * couldn't read.
 */
async function startChat(from: Computer, to: Computer) {
  const { data } = await from.backend
    .rpc('create_direct', { target_user_id: to.userId })
    .single<{ conversation_id: string }>()
  const chat = data!.conversation_id
  const key = createConversationKey()
  // Keeping the key comes before any text is queued, as the tests also write while offline, when
  // no key could be fetched.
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
  // Opening binds each row to its chat and id, so a text that was stored under another message's
  // id would throw here rather than be read.
  return data.map(({ id, edited_at, ...sealed }) => {
    const envelope = { algorithm: 'XChaCha20-Poly1305', version: 1, ...sealed } as const
    const payload = parsePayload(decryptMessage(envelope, key, { conversationId: chat, messageId: id }))
    return { id, text: payload.form === 'attachment' ? payload.attachment.label : payload.text, edited_at }
  })
}

// Writes 500 texts into two chats through a bad network, with restarts and cache replacements in
// between. Afterwards each chat must hold the accepted texts, once each and in the order of
// writing.
test('a storm loses no text, doubles none and keeps their order', { timeout: 200_000 }, async () => {
  // The seed is printed so that a failed run can be tried again with the same draws, by setting
  // STORM_SEED.
  const seed = Number(process.env.STORM_SEED ?? Date.now() % 1e9)
  console.log(`STORM_SEED=${seed}`)
  const random = createRandom(seed)
  const boris = await arrive()
  let anna = await arrive()
  const chats = [await startChat(anna, boris), await startChat(anna, await arrive())]
  const written = new Map(chats.map((chat) => [chat, [] as string[]]))
  /** Being written when the application ended: nobody can say whether they were. */
  const interrupted = new Set<string>()

  // Sets the fate of requests for the current person only, so it has to be called again after each
  // restart. Of all requests 15% are dropped, 15% lose their answer, 10% get a number below 30,
  // and the other 60% pass.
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
    // Four of five texts go to the first chat, so both queues grow, but unevenly.
    const chat = chats[random() < 0.8 ? 0 : 1]
    const text = `text ${at}`
    let accepted = false
    const writing = anna.outbox.enqueueMessages([textOf(anna, chat, text)]).then((queued) => {
      accepted = queued
    })
    const luck = random()
    if (luck < 0.02) {
      // Lets up to 29 microtasks pass, so that the application ends at a different point of the
      // queueing each time.
      for (let steps = Math.floor(random() * 30); steps > 0; steps -= 1) await Promise.resolve()
      const restarted = restart(anna)
      // Read right after the restart has begun and before anything is awaited: a text not
      // confirmed by now may or may not have been kept. Awaiting first could change the answer.
      if (!accepted) interrupted.add(text)
      anna = await restarted
      weather()
      // The first half is written offline, which leaves a long queue for the second half to work
      // through.
      anna.person.network.setOnline(at > 250)
    } else {
      await writing
      expect(accepted).toBe(true)
    }
    // Interrupted texts are noted too, in their place, so that their order can be checked if they
    // did arrive.
    written.get(chat)!.push(text)
    // Above 0.97 the cache is replaced in the middle of things. From 0.9 to 0.97, in the second
    // half, the network comes or goes and a flush starts that nobody waits for, so the next texts
    // are queued while it runs.
    if (luck > 0.97) {
      const cache = anna.caches.activeLocalCache()
      if (cache) await anna.caches.replaceLocalCache(cache)
    } else if (luck > 0.9 && at > 250) {
      anna.person.network.setOnline(random() < 0.7)
      void anna.outbox.flushOutbox(true)
    }
  }

  anna.person.network.setOnline(true)
  // The weather still holds here, so one flush may leave entries behind; it is repeated until the
  // outbox is empty.
  await vi.waitFor(
    async () => {
      await anna.outbox.flushOutbox(true)
      expect(await anna.caches.activeLocalCache()!.hasPendingOutbox()).toBe(false)
    },
    { timeout: 90_000, interval: 10 },
  )
  // Reading has to be undisturbed, or a dropped request would look like a lost text.
  anna.person.network.decide(() => 'pass')
  for (const chat of chats) {
    const arrived = (await read(anna, chat)).map(({ text }) => text)
    // An interrupted text is expected only if it is there. An accepted one that is missing, a
    // second copy or a changed order still breaks the comparison.
    const expected = written.get(chat)!.filter((text) => !interrupted.has(text) || arrived.includes(text))
    expect(arrived).toEqual(expected)
  }
})

test('a waiting text is changed, or taken back, before anybody reads it', async () => {
  const [anna, boris] = [await arrive(), await arrive()]
  const chat = await startChat(anna, boris)
  anna.person.network.setOnline(false)
  const texts = ['edited', 'deleted', 'kept'].map((text) => textOf(anna, chat, text))
  // Queued one by one, which makes three entries; the outbox is counted below.
  for (const text of texts) await anna.outbox.enqueueMessages([text])
  const [edited, deleted] = texts
  await soon(() => expect(anna.states.get(edited.id)).toBe('failed'))

  const next = { ...edited, plaintext: 'better', editedAt: new Date().toISOString() }
  const place = { conversationId: chat, messageId: edited.id }
  const envelope = encryptMessage('better', anna.keys.knownConversationKey(chat)!, place)
  expect(await anna.outbox.editQueuedText(next, envelope)).toBe(true)
  // The given step fails, so the cancellation fails with it and the entry stays: three are still
  // waiting. Without a step, the next call removes it.
  const refused = anna.outbox.cancelQueuedMessages([deleted.id], async () => {
    throw new Error('offline')
  })
  await expect(refused).rejects.toThrow('offline')
  expect(await anna.caches.activeLocalCache()!.outbox()).toHaveLength(3)
  await anna.outbox.cancelQueuedMessages([deleted.id])

  anna.person.network.setOnline(true)
  await anna.outbox.flushOutbox(true)
  expect((await read(boris, chat)).map(({ text }) => text)).toEqual(['better', 'kept'])
  expect(anna.states.get(edited.id)).toBe('sent')
  // Once the text has been sent there is nothing left to change in the queue, and the answer is
  // false.
  expect(await anna.outbox.editQueuedText(next, envelope)).toBe(false)
})

test('a text is changed, or taken back, also while the one before it is on its way', async () => {
  const [anna, boris] = [await arrive(), await arrive()]
  const chat = await startChat(anna, boris)
  anna.person.network.setOnline(false)
  const [first, edited, deleted] = ['first', 'edited', 'deleted'].map((text) => textOf(anna, chat, text))
  for (const text of [first, edited, deleted]) await anna.outbox.enqueueMessages([text])
  await soon(() => expect(anna.states.get(first.id)).toBe('failed'))

  let release = () => {}
  const held = new Promise<void>((resolve) => (release = resolve))
  const insert = vi.spyOn(anna.writes, 'insertEncryptedMessage')
  // Holds up the first insert only. The call inside reaches the same spy, whose one-time
  // replacement is used up by then, and so goes on to the real method.
  insert.mockImplementationOnce(async (input) => {
    await held
    return anna.writes.insertEncryptedMessage(input)
  })
  anna.person.network.setOnline(true)
  const sending = anna.outbox.flushOutbox(true)
  await soon(() => expect(insert).toHaveBeenCalled())

  const next = { ...edited, plaintext: 'better', editedAt: new Date().toISOString() }
  const place = { conversationId: chat, messageId: edited.id }
  const envelope = encryptMessage('better', anna.keys.knownConversationKey(chat)!, place)
  // The first text is still held, and is released only after both changes. A change that waited
  // for the whole lane, rather than for its own message, would get stuck here.
  expect(await anna.outbox.editQueuedText(next, envelope)).toBe(true)
  await anna.outbox.cancelQueuedMessages([deleted.id])
  release()
  await sending
  expect((await read(boris, chat)).map(({ text }) => text)).toEqual(['first', 'better'])
})

test('what waited before a restart leaves with the first flush, while the cache is still being opened', async () => {
  const [anna, boris] = [await arrive(), await arrive()]
  const chat = await startChat(anna, boris)
  anna.person.network.setOnline(false)
  const texts = ['first', 'second']
  const waiting = texts.map((text) => textOf(anna, chat, text))
  for (const text of waiting) await anna.outbox.enqueueMessages([text])
  await soon(() => expect(anna.states.get(waiting[0].id)).toBe('failed'))
  // Restarts by hand instead of through the helper, which would wait until the cache is open. The
  // flush has to begin before that.
  running.delete(anna.person)
  const person = await anna.person.restart()
  running.add(person)
  const { caches, service: again } = createFoundation(person.environment)
  void caches.selectLocalCacheActor(anna.userId)
  const reports: string[] = []
  // Notes the first message of each report, which is enough because each text was queued alone.
  again!.outbox.observeOutbox(([{ plaintext, status }]) => void reports.push(`${plaintext} ${status}`))
  await again!.outbox.flushOutbox(true)
  expect((await read(boris, chat)).map(({ text }) => text)).toEqual(texts)
  // All are shown before the first has gone its way.
  expect(reports.slice(0, 2).map((report) => report.split(' ')[0])).toEqual(texts)
})

test('a lost answer holds up nobody else', async () => {
  const [anna, boris] = [await arrive(), await arrive()]
  const [chat, other] = [await startChat(anna, boris), await startChat(anna, await arrive())]
  // As in the application, where the client repeats its reads for seven seconds.
  Object.assign(Reflect.get(anna.backend, 'rest') as object, { retry: true })
  let lost = false
  // Reads of messages are dropped, and the first POST is stored but its answer is lost. The sender
  // can't tell whether the text arrived, nor look it up; later POSTs pass.
  anna.person.network.decide((url, init) => {
    if (!url.includes('/messages')) return 'pass'
    if (init?.method !== 'POST') return 'drop'
    const fate = lost ? 'pass' : 'loseAnswer'
    lost = true
    return fate
  })
  const [first, second] = [textOf(anna, chat, 'first'), textOf(anna, other, 'second')]
  for (const text of [first, second]) await anna.outbox.enqueueMessages([text])
  // Three seconds are less than the seven for which reads are repeated, so the second chat can't
  // have waited for the first to give up.
  await vi.waitFor(() => expect(anna.states.get(second.id)).toBe('sent'), { timeout: 3_000 })
  await anna.outbox.flushOutbox(true)
  // Boris reads through his own network, where nothing is dropped. A single row shows that trying
  // again didn't double the text.
  expect((await read(boris, chat)).map(({ text }) => text)).toEqual(['first'])
})

test('what the service will never take, or whose file is gone, fails and lets the next ones through', async () => {
  const [anna, boris] = [await arrive(), await arrive()]
  const chat = await startChat(anna, boris)
  // The first text has 600,000 characters, which the service refuses. The one behind it in the
  // same chat still has to go out.
  const [huge, next] = [textOf(anna, chat, 'x'.repeat(600_000)), textOf(anna, chat, 'next')]
  for (const text of [huge, next]) await anna.outbox.enqueueMessages([text])
  await soon(() => expect(anna.states.get(next.id)).toBe('sent'))
  expect(anna.states.get(huge.id)).toBe('failed')

  anna.person.network.setOnline(false)
  const [photo] = photosOf(anna, chat, 'lost')
  await anna.outbox.enqueueMessages([photo])
  // Takes the staged file away while the photo waits offline, so the next attempt finds nothing to
  // upload.
  await anna.caches.activeLocalCache()!.discardMedia(photo.id, photo.attachment!.mimeType)
  anna.person.network.setOnline(true)
  await anna.outbox.flushOutbox(true)
  expect(anna.states.get(photo.id)).toBe('failed')
  // A final failure leaves the outbox, but the message stays in the chat as failed.
  expect(await anna.caches.activeLocalCache()!.hasPendingOutbox()).toBe(false)
  expect((await anna.caches.activeLocalCache()!.page(chat)).at(-1)).toMatchObject({ status: 'failed' })
})

test('an album goes on where the application ended, and arrives as one', async () => {
  let anna = await arrive()
  const boris = await arrive()
  const chat = await startChat(anna, boris)
  // Looks up the current computer at each call. After the restart it counts only the requests of
  // the new run.
  const puts = () => anna.person.network.seen.filter(({ method }) => method === 'PUT')
  // The second photo doesn't get through, and then the application ends.
  anna.person.network.decide((_, init) => (init?.method === 'PUT' && puts().length > 1 ? 'drop' : 'pass'))
  await anna.outbox.enqueueMessages(photosOf(anna, chat, 'first', 'second', 'third'))
  await soon(() => expect(puts()).toHaveLength(2))
  anna = await restart(anna)
  await anna.outbox.flushOutbox(true)
  // The new run uploads the second and third photo; a third PUT would mean that the first had been
  // sent again.
  expect(puts()).toHaveLength(2)

  const { data } = await boris.backend
    .from('messages')
    .select()
    .eq('conversation_id', chat)
    .order('created_at')
  const downloads = await boris.media.getMediaDownloads(data!.map((row) => row.attachment_path))
  const key = (await boris.keys.resolveConversationKey(chat, boris.userId))!
  // The files are opened in the order of the rows, so the comparison covers both their contents
  // and the order of the album.
  const contents = data!.map(
    async ({ id, attachment_path: path, attachment_nonce: nonce, attachment_aad: aad }) => {
      const answer = await boris.person.environment.fetch(downloads.get(path)!.urls[0])
      const ciphertext = new Uint8Array(await answer.arrayBuffer())
      return fromUtf8(
        await boris.sealer.decryptBytesRawAsync({ ciphertext, nonce, aad }, key, `${chat}:${id}`),
      )
    },
  )
  expect(await Promise.all(contents)).toEqual(['first', 'second', 'third'])
})

test('a file that failed is on its way again as soon as it moves', async () => {
  const [anna, boris] = [await arrive(), await arrive()]
  const [photo] = photosOf(anna, await startChat(anna, boris), 'slow')
  const states: string[] = []
  anna.outbox.observeOutbox(([{ status }]) => void states.push(status))
  anna.person.network.decide((_, init) => (init?.method === 'PUT' ? 'drop' : 'pass'))
  await anna.outbox.enqueueMessages([photo])
  await soon(() => expect(states.at(-1)).toBe('failed'))
  anna.person.network.decide(() => 'pass')
  await anna.outbox.flushOutbox(true)
  // The exact list matters: the second "sending" has to show before "sent", and no status may be
  // reported twice.
  expect(states).toEqual(['sending', 'failed', 'sending', 'sent'])
})

test('a photo that left while the disk was full counts as sent after a restart, too', async () => {
  let anna = await arrive()
  const boris = await arrive()
  const chat = await startChat(anna, boris)
  anna.person.network.setOnline(false)
  const [photo] = photosOf(anna, chat, 'first')
  await anna.outbox.enqueueMessages([photo])
  // Waits for the failed attempt, so that the photo is already on disk when the disk fills up.
  // Only what follows the upload meets a full disk.
  await soon(() => expect(anna.states.get(photo.id)).toBe('failed'))
  anna.person.disk.isFull = true
  anna.person.network.setOnline(true)
  await anna.outbox.flushOutbox(true)
  expect(anna.states.get(photo.id)).toBe('sent')

  anna.person.disk.isFull = false
  anna = await restart(anna)
  await anna.outbox.flushOutbox(true)
  // The states are new after the restart, so this "sent" was reported by the second run. The
  // single row below shows that the photo didn't go twice.
  expect(anna.states.get(photo.id)).toBe('sent')
  expect(await anna.caches.activeLocalCache()!.hasPendingOutbox()).toBe(false)
  expect(await read(boris, chat)).toHaveLength(1)
})

test('an album goes without the photo whose file is gone', async () => {
  const [anna, boris] = [await arrive(), await arrive()]
  const chat = await startChat(anna, boris)
  anna.person.network.setOnline(false)
  const photos = photosOf(anna, chat, 'first', 'lost', 'third')
  await anna.outbox.enqueueMessages(photos)
  await anna.caches.activeLocalCache()!.discardMedia(photos[1].id, 'image/png')
  anna.person.network.setOnline(true)
  await anna.outbox.flushOutbox(true)
  // The photos around the lost one are sent, and keep their order in the chat.
  expect(photos.map(({ id }) => anna.states.get(id))).toEqual(['sent', 'failed', 'sent'])
  expect((await read(boris, chat)).map(({ id }) => id)).toEqual([photos[0].id, photos[2].id])
})

/**
 * Makes one photo for each text given, with that text as its bytes, so a test can tell the files
 * apart after opening them. The ids are drawn first because each album record lists all its
 * members. A single photo gets no album.
 */
function photosOf(sender: Computer, chat: string, ...contents: string[]): Message[] {
  const ids = contents.map(() => crypto.randomUUID())
  const items = ids.map((messageId) => ({ messageId, width: 4, height: 3 }))
  const albumId = crypto.randomUUID()
  return contents.map((content, index) => {
    const blob = new Blob([content], { type: 'image/png' })
    const attachment: Attachment = {
      id: ids[index],
      kind: 'image',
      mimeType: 'image/png',
      localUri: URL.createObjectURL(blob),
      album: ids.length > 1 ? { id: albumId, index, items } : undefined,
    }
    return { ...textOf(sender, chat, 'Фото'), id: ids[index], kind: 'image', attachment }
  })
}
