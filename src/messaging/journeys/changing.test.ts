/*
 * Changes, deletes and clears messages while something gets in the way: a request that hangs or
 * fails, a restart, a computer that is off, a window that shows an older part of the chat. The
 * tests begin with two people in the same open chat, settle some texts with `say`, and then bend
 * the network through `network.decide`. What a person sees is read from their store, and `restart`
 * brings the same person back with a new messenger.
 */
import { expect, test } from 'vitest'

import { createWorld, soon, soonEqual, type Somebody } from './world.ts'

const world = createWorld()

/**
 * Boris hears of the chat through the service, so opening it has to wait until it stands in his
 * list.
 */
async function twoInAChat() {
  const [anna, boris] = await Promise.all([world.arrive(), world.arrive()])
  const { id } = await anna.startDirect(boris.userId)
  await soon(() => expect(boris.getConversation(id)).toBeTruthy())
  await Promise.all([anna.open(id), boris.open(id)])
  return { anna, boris, id }
}

/**
 * Texts go out one after another, so they stand in the order of the arguments. The wait covers the
 * whole window, earlier messages included, so a test can bend the network afterwards without
 * hitting a send that is still under way.
 */
async function say(one: Somebody, id: string, ...texts: string[]) {
  for (const text of texts) await one.sendText(id, text)
  await soon(() => expect(window(one, id).every(({ status }) => status !== 'sending')).toBe(true))
}

const window = (one: Somebody, id: string) => one.store.getState().messages[id]
/**
 * Takes the first message with this text, so texts in a test should differ; an unknown text gives
 * an empty id instead of an error here.
 */
const idOf = (one: Somebody, id: string, text: string) =>
  window(one, id).find(({ plaintext }) => plaintext === text)?.id ?? ''
/** Longer than the screen takes to be written into the cache. */
const written = () => new Promise((resolve) => setTimeout(resolve, 1000))

/**
 * The network is set before the new messenger arrives, so its very first requests meet the chosen
 * state. Use the returned person afterwards; the one passed in is closed.
 */
async function restart(one: Somebody, online: boolean) {
  one.close()
  const person = await one.person.restart()
  person.network.setOnline(online)
  const again = await world.arriveAs(person)
  await soon(() => expect(again.foundation.caches.activeLocalCache()).toBeTruthy())
  return again
}

test('an edit that was cut off by the end of the application is not shown as done', async () => {
  const { anna, boris, id } = await twoInAChat()
  await say(anna, id, 'старое')
  anna.person.network.decide((_, init) => (init?.method === 'PATCH' ? 'drop' : 'pass'))
  const failed = anna.editText(id, idOf(anna, id, 'старое'), 'новое')
  await expect(failed).rejects.toThrow()
  expect(anna.texts(id)).toEqual(['старое'])

  // A number holds the request back for that many milliseconds: after 60_000 the test is long
  // over, so the edit is still open when the application ends.
  anna.person.network.decide((_, init) => (init?.method === 'PATCH' ? 60_000 : 'pass'))
  void anna.editText(id, idOf(anna, id, 'старое'), 'новое').catch(() => {})
  await soonEqual(() => anna.texts(id), ['новое'])
  // Without this pause the new text might never reach the cache, and the restart would show the
  // old one for the wrong reason.
  await written()
  const again = await restart(anna, true)
  await again.open(id)
  await soonEqual(() => again.texts(id), ['старое'])
  expect(boris.texts(id)).toEqual(['старое'])
})

test('what was deleted while a computer was off leaves its disk, also from a chat that nobody opens', async () => {
  const { anna, boris, id } = await twoInAChat()
  await say(anna, id, '1', '2', '3')
  await soonEqual(() => boris.texts(id), ['1', '2', '3'])
  await written()
  boris.close()
  await boris.person.kill()
  await anna.deleteMessages(id, [idOf(anna, id, '1'), idOf(anna, id, '3')])
  const awake = await restart(boris, true)
  const cache = await awake.foundation.caches.getLocalCache(awake.userId)
  // Reads the cache directly and opens no chat, so the clean-up can't be the work of opening it.
  await soon(async () => expect((await cache?.page(id))?.map(({ plaintext }) => plaintext)).toEqual(['2']))
  // With no network, what this start shows has to come from the disk.
  const offline = await restart(awake, false)
  await offline.open(id)
  expect(offline.texts(id)).toEqual(['2'])
})

test('a sign that is taken back at once is gone for everybody', async () => {
  const { anna, boris, id } = await twoInAChat()
  await say(anna, id, 'привет')
  await soonEqual(() => boris.texts(id), ['привет'])
  const message = idOf(anna, id, 'привет')
  // The first request takes longer than the second one.
  anna.person.network.decide((url, init) =>
    url.includes('reactions') && init?.method === 'POST' ? 300 : 'pass',
  )
  // Both calls start before either is answered: the first sets the sign, the second takes it back.
  // If they weren't kept in order, the removal could overtake the POST that is held for 300 ms,
  // and the sign would stay.
  await Promise.all([anna.toggleReaction(id, message, '👍'), anna.toggleReaction(id, message, '👍')])
  await soon(async () => expect((await boris.loadAllConversationMessages(id))[0].reactions).toEqual([]))
  expect(window(anna, id)[0].reactions).toEqual([])
})

test('who clears a chat while reading further up sees what they write next', async () => {
  const { anna, boris, id } = await twoInAChat()
  await say(anna, id, ...Array.from({ length: 80 }, (_, n) => `${n}`))
  const first = idOf(anna, id, '0')
  anna.store.setState({ messages: {}, history: {} }) // as after a while in other chats
  await anna.showConversationMessage(id, first)
  // Makes sure that the window around '0' ends before '79'; otherwise the test would clear an
  // ordinary window at the end of the chat.
  expect(anna.store.getState().history[id].hasLater).toBe(true)
  await anna.clearHistory(id)
  await say(anna, id, 'снова')
  expect(anna.texts(id)).toEqual(['снова'])
  await soonEqual(() => boris.texts(id), ['снова'])
})

test('who clears a chat loses what was written before, and nothing else', async () => {
  const { anna, boris, id } = await twoInAChat()
  await say(anna, id, 'раньше')
  // On a slow line the service would hear of the text first, and clear it with the rest.
  anna.person.network.decide((url) => (url.includes('clear_conversation_history') ? 1000 : 'pass'))
  const before = anna.sendText(id, 'только что')
  // Neither the first text nor the clearing is awaited before 'потом' is sent, so the order of the
  // calls has to decide: the text before the clearing goes, the one after it stays.
  const cleared = anna.clearHistory(id)
  await anna.sendText(id, 'потом')
  await before
  await cleared
  await soonEqual(() => boris.texts(id), ['потом'])
  expect(anna.texts(id)).toEqual(['потом'])
})
