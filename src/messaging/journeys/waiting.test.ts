/*
 * Covers messages that can not leave at once: no line for days, a missing key, a full disk,
 * unreadable files or no cache at all. The tests hold a message back by way of the network, the
 * disk or the clock, often restart the app in between, and then remove the obstacle. What was
 * accepted has to arrive in order, and what could not be kept has to be reported to the caller
 * and, where it shows in the chat, be marked 'failed'.
 */
import { expect, test } from 'vitest'

import type { Attachment } from '../types.ts'
import { createWorld, soon, soonEqual } from './world.ts'

const world = createWorld()

const DAY_MS = 86_400_000

test('with auto-delete, what waited for a line for days still arrives, and its time begins then', async () => {
  // now reads this variable at each call, so setting it later moves the clock of a running app.
  let ahead = 0
  const now = () => Date.now() + ahead
  let anna = await world.arrive({ now })
  const boris = await world.arrive()
  const { id } = await anna.startDirect(boris.userId)
  await soon(() => expect(boris.getConversation(id)).toBeTruthy())
  await Promise.all([anna.open(id), boris.open(id)])
  await anna.setRetention(id, 1)

  anna.person.network.setOnline(false)
  await anna.sendText(id, 'долго в пути')
  const localUri = URL.createObjectURL(new Blob(['фото'], { type: 'image/png' }))
  await anna.sendAttachment(id, { id: '', kind: 'image', mimeType: 'image/png', localUri })
  // A day passes against a setting of one minute, and the clean-up of the cache is called by hand.
  // What is over would go now; the two unsent messages must stay, as their time has not begun.
  ahead = DAY_MS
  await (await anna.foundation.caches.getLocalCache())!.expire()
  const restarted = await anna.person.restart()
  // Cut off before arriving, so the messages on screen below come from the cache and have not left
  // yet.
  restarted.network.setOnline(false)
  anna.close()
  anna = await world.arriveAs(restarted)
  await anna.open(id)
  await soonEqual(() => anna.texts(id), ['долго в пути', 'Фото'])

  anna.person.network.setOnline(true)
  anna.person.appState.tell('online')
  await soonEqual(() => boris.texts(id), ['долго в пути', 'Фото'])
  // Measured with the real clock, not with hers, which is a day ahead. A missing end gives NaN,
  // for which both comparisons are false, so the wait goes on until each message has one. The
  // upper bound of 1.1 leaves six seconds of play.
  const minutesLeft = () =>
    anna.store
      .getState()
      .messages[id].map(({ expiresAt }) => (Date.parse(expiresAt ?? '') - Date.now()) / 60_000)
  await soon(() => expect(minutesLeft().every((minutes) => minutes > 0 && minutes <= 1.1)).toBe(true))
})

test('what is written into a chat that another has given its key meanwhile can be read by both', async () => {
  const [boris, anna] = await Promise.all([world.arrive(), world.arrive()])
  // The chat is made, and then her line breaks.
  anna.person.network.decide((url) => (url.includes('/rpc/store_conversation_device_key') ? 'drop' : 'pass'))
  // Resolves although the storing of keys is dropped: the chat exists, but its key has not reached
  // the service.
  const { id } = await anna.startDirect(boris.userId)
  anna.person.network.setOnline(false)
  await anna.sendText(id, 'писала без сети')
  await anna.sendText(id, 'и это')
  // Edited while still unsent, so only the changed words may ever arrive.
  await anna.editText(id, anna.store.getState().messages[id][1].id, 'и это тоже')

  await world.passKeyMinute(id)
  // His own start of the same chat gives it a key while hers is still held back. Her waiting texts
  // must end up readable under it.
  await boris.startDirect(anna.userId)
  await boris.open(id)
  await boris.sendText(id, 'привет')
  await soonEqual(() => boris.store.getState().messages[id].map(({ status }) => status), ['sent'])

  anna.person.network.decide(() => 'pass')
  anna.person.network.setOnline(true)
  anna.person.appState.tell('online')
  for (const one of [anna, boris]) {
    await one.open(id)
    // His text was written last but reached the service first, so it stands on top for both.
    await soonEqual(() => one.texts(id), ['привет', 'писала без сети', 'и это тоже'])
  }
})

test('on a full disk texts still leave, and what can not be kept says so', async () => {
  const [anna, boris] = await Promise.all([world.arrive(), world.arrive()])
  const { id } = await anna.startDirect(boris.userId)
  await soon(() => expect(boris.getConversation(id)).toBeTruthy())
  await Promise.all([anna.open(id), boris.open(id)])
  const statuses = () => anna.store.getState().messages[id].map(({ status }) => status)

  // With a line, a text may leave without being kept. Offline it could be neither sent nor kept,
  // so the calls below have to reject instead of promising a delivery.
  anna.person.disk.isFull = true
  for (const text of ['раз', 'два']) await anna.sendText(id, text)
  await soonEqual(() => boris.texts(id), ['раз', 'два'])
  anna.person.network.setOnline(false)
  await expect(anna.sendText(id, 'три')).rejects.toThrow('На диске не осталось места')
  const localUri = URL.createObjectURL(new Blob(['фото'], { type: 'image/png' }))
  const photo = anna.sendAttachment(id, { id: '', kind: 'image', mimeType: 'image/png', localUri })
  await expect(photo).rejects.toThrow('На диске не осталось места')
  // The first two have been sent and are skipped. The refused text and photo stay on screen, so
  // that they can be tried again.
  expect(statuses().slice(2)).toEqual(['failed', 'failed'])

  anna.person.disk.isFull = false
  anna.person.network.setOnline(true)
  // Only the text is tried again, the photo is left alone. That is why Boris ends with three
  // entries and not four.
  const [, , third] = anna.store.getState().messages[id]
  await anna.retryMessage(id, third.id)
  await soonEqual(() => boris.texts(id), ['раз', 'два', 'три'])
})

test('files that can not be read any more say so, and those beside them leave nothing behind', async () => {
  let anna = await world.arrive()
  const { id } = await anna.startDirect((await world.arrive()).userId)
  await anna.open(id)
  const photos = ['раз', 'два', 'три'].map((text): Attachment => {
    const localUri = URL.createObjectURL(new Blob([text], { type: 'image/png' }))
    return { id: '', kind: 'image', mimeType: 'image/png', localUri }
  })
  // Revoking the address makes the third photo unreadable while the two before it are still fine,
  // so the album fails partway.
  URL.revokeObjectURL(photos[2].localUri!)
  const again = 'Исходный файл недоступен. Выберите его ещё раз.'
  await expect(anna.sendImageAlbum(id, photos)).rejects.toThrow(again)
  // The whole album is refused, and the files of the two readable photos are not left in the cache
  // either.
  expect(await anna.foundation.caches.activeLocalCache()!.stats()).toEqual([])

  await soon(async () => expect(await anna.foundation.caches.activeLocalCache()!.page(id)).toHaveLength(3))
  anna.close()
  anna = await world.arriveAs(await anna.person.restart())
  await anna.open(id)
  const [first] = anna.store.getState().messages[id]
  expect(first.status).toBe('failed')
  // The first photo was readable when it was sent, but nothing of it was kept. After the restart
  // it too has to be chosen again.
  await expect(anna.retryMessage(id, first.id)).rejects.toThrow(again)
})

test('texts arrive in their order also from a computer without a cache', async () => {
  const [{ person, close }, boris] = await Promise.all([world.arrive(), world.arrive()])
  close()
  // The first app is closed and the same person arrives without a cache. The copy is shallow, so
  // person.network below still steers the new one.
  const anna = await world.arriveAs({ ...person, environment: { ...person.environment, cache: null } })
  const { id } = await anna.startDirect(boris.userId)
  await boris.open(id)
  let isFirst = true
  person.network.decide((url, init) => {
    // Only the first POST of a message is held back by 500; the second would pass at once. Were
    // the two sent side by side, 'два' would overtake 'раз'.
    const isSlow = isFirst && init?.method === 'POST' && url.includes('/messages')
    if (isSlow) isFirst = false
    return isSlow ? 500 : 'pass'
  })
  await Promise.all(['раз', 'два'].map((text) => anna.sendText(id, text)))
  await soonEqual(() => boris.texts(id), ['раз', 'два'])
})
