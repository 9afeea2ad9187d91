/*
 * Checks what a person finds after an absence: a lost line, a restart, a new computer, a lapsed
 * session or a change of account. The tests cut or bend the network of one side, let the other
 * side go on, and then compare the texts in the store with the full expected list, so gaps,
 * doubles and wrong order all show. Some also look into the local cache, which has to hold the
 * messages when the service can not be asked. Coming back takes two steps, the network first and
 * then the app state told 'online'.
 */
import { expect, test } from 'vitest'

import { createWorld, soon, soonEqual } from './world.ts'

const world = createWorld()

test('whoever was away finds every message, in order and without a gap', async () => {
  const [anna, boris] = await Promise.all([world.arrive(), world.arrive()])
  const { id } = await anna.startDirect(boris.userId)
  await soon(() => expect(boris.getConversation(id)).toBeTruthy())
  await Promise.all([anna.open(id), boris.open(id)])
  // The range includes from and leaves out to, as in numbers: say(0, 5) sends '0' to '4'. Each
  // text is awaited before the next, which fixes the order.
  const say = async (from: number, to: number) => {
    for (let n = from; n < to; n += 1) await anna.sendText(id, `${n}`)
  }
  const numbers = (from: number, to: number) =>
    Array.from({ length: to - from }, (_, index) => `${from + index}`)
  await say(0, 5)
  await soonEqual(() => boris.texts(id), numbers(0, 5))

  boris.person.network.setOnline(false)
  await say(5, 150) // more than one page
  // Boris may return only when nothing of hers is still under way; otherwise he could catch up
  // with a part and get the rest live, which would test less.
  await soonEqual(() => anna.store.getState().messages[id].every(({ status }) => status !== 'sending'), true)
  boris.person.network.setOnline(true)
  boris.person.appState.tell('online')
  await soon(() => expect(boris.texts(id).at(-1)).toBe('149'))
  // Of the 150 texts the window keeps the last 120, '30' to '149'. The thirty before them have to
  // be loaded on request.
  await soonEqual(() => boris.texts(id), numbers(30, 150))
  // A change further up is none of the window's business.
  await anna.editText(id, anna.store.getState().messages[id][5].id, 'пять')
  // The edited text, number 5, lies above the window that begins at 30. The new text gives
  // something to wait for: once it shows, the window must have grown by it alone.
  await anna.sendText(id, 'конец')
  await soonEqual(() => boris.texts(id), [...numbers(30, 150), 'конец'])
  await boris.loadEarlierConversationMessages(id)
  const all = [...numbers(0, 5), 'пять', ...numbers(6, 150), 'конец']
  // One step up brings the missing thirty, among them the edited text in its old place and with
  // its new words.
  expect(boris.texts(id)).toEqual(all)
  expect(boris.store.getState().history[id]).toEqual({ ready: true, hasEarlier: false, hasLater: false })
  // 150 numbers and the closing text make 151. The edit adds nothing to the count, and having the
  // chat open does not by itself mark anything as read.
  await soonEqual(() => boris.getConversation(id)?.unreadCount, 151)

  // After a restart without a network, everything is still there.
  const cache = await boris.foundation.caches.getLocalCache(boris.userId)
  // The cache must hold all 151 before the close, since the restarted app has no other source. The
  // limit of 200 lets one page take them all.
  await soon(async () => expect(await cache!.page(id, undefined, 200)).toHaveLength(all.length))
  boris.close()
  const again = await boris.person.restart()
  // The line is cut before he arrives, so whatever shows afterwards can only come from what was
  // kept on his computer.
  again.network.setOnline(false)
  const later = await world.arriveAs(again)
  await later.open(id)
  // From the cache the window opens with the last 80 of 151, that is '71' to '149' and the closing
  // text. One step up then brings the other 71.
  expect(later.texts(id)).toEqual(all.slice(-80))
  await later.loadEarlierConversationMessages(id)
  expect(later.texts(id)).toEqual(all)
})

test('what still waits stands below what has arrived meanwhile', async () => {
  const [anna, boris] = await Promise.all([world.arrive(), world.arrive()])
  const { id } = await anna.startDirect(boris.userId)
  await soon(() => expect(boris.getConversation(id)).toBeTruthy())
  await Promise.all([anna.open(id), boris.open(id)])
  anna.person.network.decide((url, init) =>
    url.includes('/messages') && init?.method === 'POST' ? 'drop' : 'pass',
  )
  await anna.sendText(id, 'ждёт')
  await boris.sendText(id, 'пришло')
  // Anna wrote first, yet her unsent text stands last: a waiting message has no place among the
  // arrived ones until the service takes it. Once sent, it keeps that lower place on both sides.
  await soonEqual(() => anna.texts(id), ['пришло', 'ждёт'])
  expect(anna.getConversation(id)?.lastMessage).toBe('пришло')
  anna.person.network.decide(() => 'pass')
  anna.person.appState.tell('online')
  await soonEqual(() => boris.texts(id), ['пришло', 'ждёт'])
  await soonEqual(() => anna.getConversation(id)?.lastMessage, 'ждёт')
  expect(anna.texts(id)).toEqual(['пришло', 'ждёт'])
})

test('a new computer of the same person gets the keys and reads what was written', async () => {
  const [anna, boris] = await Promise.all([world.arrive(), world.arrive()])
  const { id } = await anna.startDirect(boris.userId)
  await anna.open(id)
  await anna.sendText(id, 'до нового компьютера')
  await soon(() => expect(boris.getConversation(id)?.lastMessage).toBe('до нового компьютера'))
  await anna.toggleReaction(id, anna.store.getState().messages[id][0].id, '❤️')
  // The laptop gets a folder of its own, so it shares no local files with the first computer. The
  // text and the reaction both date from before it existed and have to come from the service.
  const laptop = await world.arriveAs(await boris.person.anotherComputer(world.folder()))
  await soonEqual(() => laptop.getConversation(id)?.lastMessage, 'до нового компьютера')
  const [whole] = await laptop.loadAllConversationMessages(id)
  expect(whole.reactions).toEqual([{ emoji: '❤️', userIds: [anna.userId] }])
  await laptop.open(id)
  await soonEqual(() => laptop.texts(id), ['до нового компьютера'])
  await laptop.sendText(id, 'с ноутбука')
  await soonEqual(() => anna.texts(id), ['до нового компьютера', 'с ноутбука'])
  await boris.open(id)
  await soonEqual(() => boris.texts(id), ['до нового компьютера', 'с ноутбука'])
})

test('a chat whose making was cut off gets its key from whoever writes into it', async () => {
  const [anna, boris] = await Promise.all([world.arrive(), world.arrive()])
  // The service makes the chat, and nobody here hears of it.
  anna.person.network.decide((url) => (url.includes('/rpc/create_direct') ? 'loseAnswer' : 'pass'))
  // The call fails for her although the chat was made, as only the answer is lost. The refresh
  // below is how she learns of it.
  await expect(anna.startDirect(boris.userId)).rejects.toThrow()
  anna.person.network.decide(() => 'pass')
  await anna.refresh()
  await soon(() => expect(anna.store.getState().conversations).toHaveLength(1))
  const [{ id }] = anna.store.getState().conversations
  // Starting again finds the same chat instead of making a second one, and reports one key still
  // missing.
  expect(await anna.startDirect(boris.userId)).toEqual({ id, missingKeys: 1 })

  await world.passKeyMinute(id)
  await anna.open(id)
  await anna.sendText(id, 'есть кто?')
  await soonEqual(() => boris.getConversation(id)?.lastMessage, 'есть кто?')
})

test('a session that lapsed removes no chat', async () => {
  const [anna, boris] = await Promise.all([world.arrive(), world.arrive()])
  const { id } = await anna.startDirect(boris.userId)
  await anna.open(id)
  await anna.sendText(id, 'важное')
  await soon(() => expect(boris.getConversation(id)?.lastMessage).toBe('важное'))
  const { backend } = anna.person.environment
  await backend.auth.signOut({ scope: 'local' })
  // The refresh is repeated until an error shows. Without that error the check below would prove
  // little, since she might still be reading with a valid session.
  await soon(async () => {
    await anna.refresh()
    expect(anna.store.getState().error).toBeTruthy()
  })
  expect(anna.texts(id)).toEqual(['важное'])
  const cache = await anna.foundation.caches.getLocalCache(anna.userId)
  // The screen and the cache are checked apart: a chat kept in the store could still have been
  // wiped from the disk.
  await soon(async () => expect(await cache?.page(id)).toHaveLength(1))
})

test('what belonged to one account never reaches the next', async () => {
  const [anna, boris] = await Promise.all([world.arrive(), world.arrive()])
  const { id } = await anna.startDirect(boris.userId)
  await anna.open(id)
  const late = anna.refreshConversationMessages(id)
  // Neither call is awaited, so both are under way when the account changes. The empty catch is
  // needed because the sending may fail by that change, and an unhandled rejection would fail the
  // run.
  void anna.sendText(id, 'моё').catch(() => {})
  anna.selectUser(boris.userId)
  await late
  // That something does not happen can not be waited for, so late answers get a fixed 300 ms to do
  // their harm.
  await new Promise((resolve) => setTimeout(resolve, 300))
  expect(anna.store.getState()).toMatchObject({ actorId: boris.userId, messages: {} })
})
