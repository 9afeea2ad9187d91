/*
 * Sends pictures and documents between people, and checks that they arrive whole and what could be
 * read on the way. File contents are plain words, so a restored file can be compared as text. Each
 * person's network keeps the requests it has seen and the words said over websockets; the tests
 * search these for secrets and count downloads in them. `textOf` undoes escapes and base64 first,
 * so that a secret in such a wrapping is found too.
 */
import { expect, test } from 'vitest'

import type { Attachment } from '../types.ts'
import { createWorld, soon, soonEqual, type Somebody } from './world.ts'

const world = createWorld()

const file = (text: string, type: string) => URL.createObjectURL(new Blob([text], { type }))
/**
 * The given fields come last and may turn the photo into a document while the contents stay. The
 * size counts characters, which equals the bytes of the blob for ASCII texts alone, so keep the
 * contents to those.
 */
const photo = (text: string, fields: Partial<Attachment> = {}): Attachment => ({
  id: 'picked',
  kind: 'image',
  mimeType: 'image/png',
  localUri: file(text, 'image/png'),
  size: text.length,
  width: 4,
  height: 3,
  ...fields,
})

/**
 * The address is fetched before `release` gives it up; the text is then taken from the response
 * already in hand.
 */
async function read(one: Somebody, conversationId: string, messageId: string) {
  const { message, release } = await one.restoreConversationAttachment(conversationId, messageId)
  const response = await one.person.environment.fetch(message.attachment?.localUri ?? '')
  release()
  return response.text()
}

test('photos, albums and documents arrive readable, and nothing readable leaves the computer', async () => {
  const [anna, boris, clara] = await Promise.all([world.arrive(), world.arrive(), world.arrive()])
  const { id } = await anna.createGroup('Тайный кружок', [boris.userId])
  await soon(() => expect(boris.getConversation(id)).toBeTruthy())
  await anna.open(id)
  await boris.open(id)

  // Typing marks travel over the websocket, which gives the check of `said` further down something
  // to find.
  anna.presence!.publishChatActivity(id, anna.userId).publisher.input(true)
  await anna.sendText(id, 'первое слово')
  await anna.sendAttachment(id, photo('picture-one', { caption: 'подпись к фото' }))
  await anna.sendImageAlbum(id, [photo('picture-two'), photo('picture-three')], 'подпись альбома')
  const document = { kind: 'document', mimeType: 'text/plain', fileName: 'договор.txt' } as const
  await anna.sendAttachment(
    id,
    photo('contract-words', { ...document, fileChunks: { version: 1, chunkSize: 4194304 } }),
  )
  // Five messages: the text, the captioned photo, the first album photo with the album's caption,
  // the second as 'Фото' and the document as 'Документ'. Both sides are sorted, as the order isn't
  // the point here.
  const expected = ['первое слово', 'подпись к фото', 'подпись альбома', 'Фото', 'Документ']
  await soonEqual(() => boris.texts(id).toSorted(), expected.toSorted())
  await soonEqual(() => anna.store.getState().messages[id].every(({ status }) => status !== 'sending'), true)

  const messages = boris.store.getState().messages[id].filter(({ attachment }) => attachment)
  const contents = await Promise.all(messages.map((message) => read(boris, id, message.id)))
  expect(contents.toSorted()).toEqual(['contract-words', 'picture-one', 'picture-three', 'picture-two'])
  expect(messages.find(({ kind }) => kind === 'document')?.attachment?.fileName).toBe('договор.txt')

  // Several at once: one that never was is missing, and too many are refused.
  const ids = [...messages.map((message) => message.id), crypto.randomUUID()]
  // Five ids go in: three photos, the document and one that belongs to no message. The three
  // photos come back, and the other two are left out without an error.
  const { images, release } = await boris.restoreConversationImages(id, ids)
  expect(images.map(({ attachment }) => !!attachment?.localUri)).toEqual([true, true, true])
  release()
  // Four ids are accepted and the photos among them left out. The same list with the fifth id is
  // refused as a whole, although that id names no message.
  const { documents } = await boris.restoreConversationDocuments(id, ids.slice(0, 4))
  expect(documents.map(({ attachment }) => attachment?.fileName)).toEqual(['договор.txt'])
  await expect(boris.restoreConversationDocuments(id, ids)).rejects.toThrow('room_document_page_too_large')

  const album = messages.filter(({ attachment }) => attachment?.album)
  expect(album.map(({ attachment }) => attachment?.album?.index)).toEqual([0, 1])

  // One photo of the album goes; the other remembers it.
  await anna.deleteMessages(id, [album[1].id])
  await soonEqual(
    () => boris.store.getState().messages[id].find((one) => one.id === album[0].id)?.unavailableAlbumIds,
    [album[1].id],
  )

  // Forwarded with its file to somebody who can't read the first chat.
  const toClara = await boris.startDirect(clara.userId)
  // The first album photo carries the caption and 'picture-two'. Clara reads it through her own
  // chat with Boris, as she is no member of the group.
  await boris.forwardMessages(toClara.id, [album[0]])
  await soon(() => expect(clara.getConversation(toClara.id)).toBeTruthy())
  await clara.open(toClara.id)
  await soonEqual(() => clara.texts(toClara.id), ['подпись альбома'])
  expect(await read(clara, toClara.id, clara.store.getState().messages[toClara.id][0].id)).toBe('picture-two')

  await anna.editText(id, anna.store.getState().messages[id][0].id, 'исправлено')
  await anna.renameGroup(id, 'Явный кружок')
  // Collected after the edit and the renaming, so the requests for those are searched as well.
  const sent = [anna, boris].flatMap((one) => one.person.network.seen)
  const secrets = ['слово', 'подпись', 'picture', 'contract', 'договор', 'кружок', 'исправлено', 'Документ']
  const said = [anna, boris].flatMap((one) => one.person.network.said)
  expect(said.some((words) => words.includes('typing'))).toBe(true) // it hears what goes over websockets too
  const readable = await Promise.all([
    ...sent.map(async ({ url, body }) => decodeURIComponent(url) + (await textOf(body))),
    ...said.map(textOf),
  ])
  // A counter-check: the device name does travel readably and has to be found. Without it, the
  // empty results below could also mean that the search sees nothing.
  expect(readable.some((request) => request.includes(anna.person.environment.deviceName))).toBe(true) // it can read
  for (const secret of secrets) expect(readable.filter((request) => request.includes(secret))).toEqual([])
})

test('what is passed on arrives in its order, also a text behind a photo', async () => {
  const [anna, boris] = await Promise.all([world.arrive(), world.arrive()])
  const { id } = await anna.startDirect(boris.userId)
  await soon(() => expect(boris.getConversation(id)).toBeTruthy())
  await boris.open(id)
  await anna.sendAttachment(id, photo('x'.repeat(1024 ** 2)))
  await soonEqual(() => boris.texts(id), ['Фото'])
  await anna.sendText(id, 'Вот она')
  await soonEqual(() => boris.texts(id), ['Фото', 'Вот она'])
  // The photo of 1 MiB has far more to carry than the text behind it, so sending both at once
  // without keeping their order would let the text arrive first.
  await anna.forwardMessages(id, boris.store.getState().messages[id])
  await soonEqual(() => boris.texts(id), ['Фото', 'Вот она', 'Фото', 'Вот она'])
})

test('whoever wants the same file shares its way here, also when one of them gives up', async () => {
  const [anna, boris] = await Promise.all([world.arrive(), world.arrive()])
  const { id } = await anna.startDirect(boris.userId)
  await soon(() => expect(boris.getConversation(id)).toBeTruthy())
  await boris.open(id)
  const MIB = 1024 ** 2
  const large = { kind: 'document', mimeType: 'application/zip', fileName: 'a.zip' } as const
  const fileChunks = { version: 1, chunkSize: 4_194_304 } as const
  await anna.sendAttachment(id, photo('x'.repeat(9 * MIB), { ...large, fileChunks }))
  await anna.sendAttachment(id, photo('y'.repeat(2 * MIB)))
  await soonEqual(() => boris.texts(id), ['Документ', 'Фото'])
  const [document, picture] = boris.store.getState().messages[id]
  const { network } = boris.person
  // Counts each GET for media, so a file in three pieces counts as three.
  const downloads = () => network.seen.filter(({ method, url }) => method === 'GET' && url.includes('media'))
  const ask = (options?: Parameters<Somebody['restoreConversationAttachment']>[2]) =>
    boris.restoreConversationAttachment(id, document.id, options)

  const impatient = new AbortController()
  const seen: number[] = []
  // The first caller aborts at its first sign of progress while two others still want the file.
  // Its own promise rejects, but the shared download must go on; allSettled lets all three
  // outcomes be compared.
  const [first, second, third] = await Promise.allSettled([
    ask({ signal: impatient.signal, progress: () => impatient.abort() }),
    ask({ signal: new AbortController().signal, progress: (bytes) => seen.push(bytes / MIB) }),
    ask(),
  ])
  expect([first.status, second.status, third.status]).toEqual(['rejected', 'fulfilled', 'fulfilled'])
  // Progress is a running total: 9 MiB in pieces of 4 MiB arrive as 4, 8 and 9. That makes three
  // requests for three callers, where separate downloads could take up to nine.
  expect(seen).toEqual([4, 8, 9])
  expect(downloads()).toHaveLength(3)

  // A photo on its way to the screen, and its viewer.
  const wanted = [
    boris.hydrateConversationMedia(id),
    read(boris, id, picture.id),
    read(boris, id, picture.id),
  ]
  expect((await Promise.all(wanted)).slice(1).map((text) => text?.length)).toEqual([2 * MIB, 2 * MIB])
  // The three from before and one for the photo, which the screen and both readers shared.
  expect(downloads()).toHaveLength(4)

  // When nobody wants it any more, it ends; who wants it after that gets it.
  const cache = boris.foundation.caches.activeLocalCache()!
  // The finished file has to leave the cache first, or the next request could be answered from
  // there and no download would be left to abort.
  await cache.discardMedia(document.id, large.mimeType)
  const alone = new AbortController()
  await expect(ask({ signal: alone.signal, progress: () => alone.abort() })).rejects.toThrow()
  expect((await read(boris, id, document.id)).length).toBe(9 * MIB)
  // Four requests were made before. Had the abandoned download still fetched its three pieces, the
  // complete one after it would bring the count to 10, so fewer means that it stopped early.
  expect(downloads().length).toBeLessThan(4 + 3 + 3)

  // Photos on screen lose their address with the cache that gave it, and can be had again.
  const shown = () => boris.store.getState().messages[id][1].attachment?.localUri
  const before = shown()
  await boris.foundation.caches.replaceLocalCache(cache)
  expect(shown()).toBeUndefined()
  await boris.hydrateConversationMedia(id)
  expect(shown()).not.toBe(before)
  expect((await read(boris, id, picture.id)).length).toBe(2 * MIB)

  // Only documents may be larger than what is held whole, whatever a message says of itself.
  await boris.foundation.caches.activeLocalCache()!.discardMedia(document.id, large.mimeType)
  // Changes the kind in Boris's own store and nothing else: the message still describes a file of
  // 9 MiB. Its cached copy was discarded just before, so the refusal can't be hidden by a file
  // that is already there.
  const disguised = {
    ...document,
    kind: 'image',
    attachment: { ...document.attachment!, kind: 'image' },
  } as const
  boris.store.setState({ messages: { [id]: [disguised] } })
  await expect(ask()).rejects.toThrow('room_media_source_unavailable')
})

test('a group photo is saved although the answer got lost', async () => {
  const anna = await world.arrive()
  const { id } = await anna.createGroup('Кружок', [])
  // The change reaches the service, but Anna's side sees a failed request. The update must still
  // resolve, and the address then shown must lead to the new picture.
  anna.person.network.decide((url, init) =>
    init?.method === 'PATCH' && url.includes('conversations') ? 'loseAnswer' : 'pass',
  )
  await anna.updateGroupPhoto(id, { uri: file('face', 'image/jpeg') })
  const { avatarUrl = '' } = anna.getConversation(id)!
  expect(await (await fetch(avatarUrl)).text()).toBe('face')
})

/** What a listener could read in a request, escaped letters and base64 included. */
async function textOf(body: unknown): Promise<string> {
  // Response turns strings, blobs and buffers into text alike; a request without a body counts as
  // empty.
  const plain = body === undefined || body === null ? '' : await new Response(body as BodyInit).text()
  const unescaped = plain.replace(/\\u([0-9a-f]{4})/gi, (_, code: string) =>
    String.fromCharCode(parseInt(code, 16)),
  )
  // Runs of eight or more characters are tried as base64: 'picture' would travel as ten such
  // characters and two equals signs. Ordinary words match too and decode to noise, which merely
  // adds lines to search.
  const encoded = plain.match(/[\w+/]{8,}={0,2}/g) ?? []
  return [unescaped, ...encoded.map((part) => Buffer.from(part, 'base64').toString())].join('\n')
}
