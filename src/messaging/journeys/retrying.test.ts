/*
 * Checks that messages marked failed can be sent again by hand without arriving twice or falling
 * apart. Each test lets two people meet in one shared world, makes the sending of messages fail,
 * waits until the sender's store shows 'failed', and only then mends the line and calls
 * retryMessage. The outcome is read on the other side, from the receiver's store. The order
 * matters: a line mended before 'failed' shows would test ordinary sending instead.
 */
import { expect, test, vi } from 'vitest'

import type { Attachment } from '../types.ts'
import { createWorld, soon, soonEqual, type Somebody } from './world.ts'

const world = createWorld()

test('a text that failed goes at once when its writer says so, and arrives once', async () => {
  const [anna, boris] = await Promise.all([world.arrive(), world.arrive()])
  const { id } = await anna.startDirect(boris.userId)
  await soon(() => expect(boris.getConversation(id)).toBeTruthy())
  await Promise.all([anna.open(id), boris.open(id)])
  const statuses = () => anna.store.getState().messages[id].map(({ status }) => status)

  // Only POSTs to the messages address are dropped. Reads and all other calls still pass, so the
  // text fails while the sender is otherwise online.
  anna.person.network.decide((url, init) =>
    url.includes('/messages') && init?.method === 'POST' ? 'drop' : 'pass',
  )
  await anna.sendText(id, 'привет')
  await soonEqual(statuses, ['failed'])
  anna.person.network.decide(() => 'pass')

  const [{ id: messageId }] = anna.store.getState().messages[id]
  const start = Date.now()
  await anna.retryMessage(id, messageId)
  await soon(() => expect(statuses()[0]).toMatch(/sent|delivered/))
  expect(Date.now() - start).toBeLessThan(3000) // by itself the outbox waits longer
  await soonEqual(() => boris.texts(id), ['привет'])
})

test('an album that the outbox gave up arrives as one, however hastily each photo is tried again', async () => {
  const [anna, boris] = await Promise.all([world.arrive(), world.arrive()])
  const { id } = await anna.startDirect(boris.userId)
  await soon(() => expect(boris.getConversation(id)).toBeTruthy())
  await Promise.all([anna.open(id), boris.open(id)])
  const messages = (one: Somebody) => one.store.getState().messages[id]
  const photos = ['раз', 'два', 'три'].map((text): Attachment => {
    const localUri = URL.createObjectURL(new Blob([text], { type: 'image/png' }))
    return { id: '', kind: 'image', mimeType: 'image/png', localUri }
  })

  // The service says that it will never take them.
  const { fetch } = globalThis
  // The real fetch is taken out beforehand, because the mock hands everything else on to it;
  // calling globalThis.fetch inside would call the mock again without end. Unlike a dropped call,
  // this one gets a real answer, a 400 with an error code.
  const refusing = vi.spyOn(globalThis, 'fetch').mockImplementation(async (input, init) => {
    const url = input instanceof Request ? input.url : String(input)
    return init?.method === 'POST' && url.includes('/rest/v1/messages')
      ? Response.json({ code: '23514', message: 'refused' }, { status: 400 })
      : fetch(input, init)
  })
  await anna.sendImageAlbum(id, photos)
  await soonEqual(() => messages(anna).map(({ status }) => status), ['failed', 'failed', 'failed'])
  refusing.mockRestore()

  // All retries start together, none waiting for another, so the album's order can not come from
  // the order in which they finish.
  await Promise.all(messages(anna).map((message) => anna.retryMessage(id, message.id)))
  await soon(() => expect(messages(boris)).toHaveLength(3))
  const albums = messages(boris).map(({ attachment, unavailableAlbumIds }) => [
    attachment?.album?.index,
    unavailableAlbumIds,
  ])
  // Indexes 0, 1, 2 show that the photos kept their places, and undefined that no part of the
  // album is reported as unavailable.
  expect(albums).toEqual([
    [0, undefined],
    [1, undefined],
    [2, undefined],
  ])
})
