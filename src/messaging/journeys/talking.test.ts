/*
 * Follows everyday talk between people through their stores: sending, reading, editing, reacting,
 * forwarding, clearing, auto-delete and typing. pair makes a chat that both know of, and each test
 * then acts on one side and waits until the other side shows the result. What the acting side must
 * know at once is checked without waiting; what has to travel is polled with soon or soonEqual.
 * Chats are opened by the tests themselves, because an unopened chat is a case of its own.
 */
import { expect, test } from 'vitest'

import { createWorld, soon, soonEqual, type Somebody } from './world.ts'

const world = createWorld()

/**
 * Returns only once Boris's list holds the chat as well. Neither has it open yet, which the unread
 * count and the notice in the first test rely on.
 */
async function pair(): Promise<[Somebody, Somebody, string]> {
  const [anna, boris] = await Promise.all([world.arrive(), world.arrive()])
  const { id, missingKeys } = await anna.startDirect(boris.userId)
  expect(anna.getConversation(id)?.type).toBe('direct') // before its screen opens, however he was found
  expect(missingKeys).toBe(0)
  await soon(() => expect(boris.getConversation(id)).toBeTruthy())
  return [anna, boris, id]
}
/**
 * Gives the earliest loaded message, even if more follow. The chat must have been opened, or its
 * list may be missing and the access throws.
 */
const only = (one: Somebody, id: string) => one.store.getState().messages[id][0]

test('a text arrives, is counted, announced, read, and its sender learns of it', async () => {
  const [anna, boris, id] = await pair()
  await anna.open(id)
  await anna.sendText(id, '  Привет! ')
  // The spaces around the text are cut off before it is shown to its own writer, and the preview
  // on the other side matches that.
  expect(anna.texts(id)).toEqual(['Привет!'])
  await soonEqual(() => boris.getConversation(id)?.lastMessage, 'Привет!')
  expect(boris.getConversation(id)?.unreadCount).toBe(1)
  // The length of the list counts too: one text makes exactly one notice.
  expect(boris.person.notices).toMatchObject([{ conversationId: id, preview: 'Привет!' }])

  await boris.open(id)
  // Opening is not reading; the ids read are handed over explicitly. The count falls to 0 at once
  // for him, while her status 'read' has to make its way and is waited for.
  await boris.markConversationRead(id, [only(boris, id).id])
  expect(boris.getConversation(id)?.unreadCount).toBe(0)
  await soonEqual(() => only(anna, id).status, 'read')
  await boris.sendText(id, 'И тебе')
  await soonEqual(() => anna.texts(id), ['Привет!', 'И тебе'])
})

test('what one changes, the other sees changed', async () => {
  const [anna, boris, id] = await pair()
  await anna.open(id)
  await boris.open(id)
  await anna.sendText(id, 'один')
  await anna.sendText(id, 'два')
  await soonEqual(() => boris.texts(id), ['один', 'два'])
  const [first, second] = boris.store.getState().messages[id]

  // Edits begin only when both texts have left the outbox, so they change messages the service
  // already has.
  await soonEqual(() => anna.store.getState().messages[id].every(({ status }) => status !== 'sending'), true)
  // Both edits start together, and the one called later has to win on the other side, whichever
  // request is quicker.
  await Promise.all([anna.editText(id, first.id, 'раз'), anna.editText(id, first.id, 'раз!')])
  await soonEqual(() => boris.texts(id), ['раз!', 'два'])
  await expect(boris.editText(id, first.id, 'не моё')).rejects.toThrow('Можно изменить только своё')

  await boris.toggleReaction(id, first.id, '👍')
  // One person has one reaction to a message: the second sign takes the place of the first. The
  // same sign once more takes it away and leaves an empty list.
  await boris.toggleReaction(id, first.id, '🔥')
  await soonEqual(() => only(anna, id).reactions, [{ emoji: '🔥', userIds: [boris.userId] }])
  await boris.toggleReaction(id, first.id, '🔥')
  await soonEqual(() => only(anna, id).reactions, [])

  await anna.deleteMessages(id, [second.id])
  await soonEqual(() => boris.texts(id), ['раз!'])
  // With the last message deleted, the preview in the chat list falls back to the one before it.
  await soonEqual(() => boris.getConversation(id)?.lastMessage, 'раз!')
  await expect(boris.deleteMessages(id, [first.id])).rejects.toThrow('Можно удалить только свои')
})

test('a forwarded text names its first author, in every chat it reaches', async () => {
  const [anna, boris, id] = await pair()
  const clara = await world.arrive()
  await boris.open(id)
  await anna.sendText(id, 'рецепт')
  await soonEqual(() => boris.texts(id), ['рецепт'])
  const toClara = await boris.startDirect(clara.userId)
  // Boris passes on what Anna wrote, so Clara must see Anna's handle as the source, not that of
  // the person who sent it to her.
  await boris.forwardMessages(toClara.id, boris.store.getState().messages[id])
  await soon(() => expect(clara.getConversation(toClara.id)).toBeTruthy())
  await clara.open(toClara.id)
  await soonEqual(() => clara.texts(toClara.id), ['рецепт'])
  expect(only(clara, toClara.id).forwardedFrom).toEqual({ senderName: anna.person.handle })
})

test('clearing a chat empties it for both, and later texts stand in it', async () => {
  const [anna, boris, id] = await pair()
  await anna.open(id)
  await boris.open(id)
  await anna.sendText(id, 'забудь')
  await soonEqual(() => boris.texts(id), ['забудь'])
  await boris.clearHistory(id)
  await soonEqual(() => anna.texts(id), [])
  // With no message left, the list shows this fixed line in place of a preview.
  await soonEqual(() => anna.getConversation(id)?.lastMessage, 'Защищённый чат')
  await anna.sendText(id, 'снова')
  await soonEqual(() => boris.texts(id), ['снова'])
})

test('auto-delete set by one holds for both and counts from its change', async () => {
  const [anna, boris, id] = await pair()
  await anna.open(id)
  await boris.open(id)
  await anna.sendText(id, 'до')
  await soonEqual(() => boris.texts(id), ['до'])
  await anna.setRetention(id, 5)
  await soonEqual(() => boris.getConversation(id)?.retentionMinutes, 5)
  const changedAt = Date.parse(boris.getConversation(id)?.retentionChangedAt ?? '')
  // A text sent before the change expires five minutes, 300,000 ms, after the change and not after
  // its own sending. One sent later counts from its own time, hence the strictly greater value
  // below.
  await soonEqual(() => Date.parse(only(boris, id).expiresAt ?? ''), changedAt + 5 * 60_000)
  await boris.sendText(id, 'после')
  await soonEqual(() => anna.texts(id), ['до', 'после'])
  expect(Date.parse(anna.store.getState().messages[id][1].expiresAt ?? '')).toBeGreaterThan(
    changedAt + 5 * 60_000,
  )
  // null turns auto-delete off for both, and messages that already had an end lose it again.
  await boris.setRetention(id, null)
  await soonEqual(() => anna.getConversation(id)?.retentionMinutes, undefined)
  await soonEqual(
    () => anna.store.getState().messages[id].map(({ expiresAt }) => expiresAt),
    [undefined, undefined],
  )
})

test('a clock that is hours ahead takes no message away early', async () => {
  // Boris's clock runs three hours ahead, far more than the five minutes of the setting. Compared
  // with that clock directly, each text would be over on arrival.
  const [anna, boris] = await Promise.all([
    world.arrive(),
    world.arrive({ now: () => Date.now() + 3 * 3_600_000 }),
  ])
  const { id } = await anna.startDirect(boris.userId)
  await anna.setRetention(id, 5)
  await soonEqual(() => boris.getConversation(id)?.retentionMinutes, 5)
  await boris.open(id)
  await anna.sendText(id, 'на пять минут')
  await boris.sendText(id, 'вижу')
  await soonEqual(() => anna.texts(id), ['на пять минут', 'вижу'])
  await new Promise((resolve) => setTimeout(resolve, 5500)) // what is over leaves the screen every five seconds
  expect(boris.texts(id)).toEqual(['на пять минут', 'вижу'])
  expect(boris.getConversation(id)?.lastMessage).toBe('вижу')
})

test('one sees the other typing, there, and gone', async () => {
  const [anna, boris, id] = await pair()
  await boris.foundation.device.touchDevicePresence(boris.userId)
  const watched = anna.presence!.watchPeer(id, boris.userId)
  const speaking = boris.presence!.publishChatActivity(id, boris.userId)
  await soon(() => expect(watched.store.getState().onlineUntil).toBeGreaterThan(Date.now()))
  speaking.publisher.input(true)
  await soonEqual(() => watched.store.getState().activity, 'typing')
  // Disposed while the input still counts as filled, so leaving the chat alone must end the typing
  // sign.
  speaking.dispose()
  await soonEqual(() => watched.store.getState().activity, 'idle')
  watched.stop()
})
