/*
 * Makes one cancelled video call and follows it through the history of the chat, as each side sees
 * it, and through the list of recent calls. Removing it on one side must leave the other side's
 * history as it was.
 */
import { expect, onTestFinished, test } from 'vitest'

import { i18n } from '../../i18n/index.ts'
import { openCallHistories } from '../history/index.ts'
import { createCallingWorld, soonEqual, type Caller } from './world.ts'

const world = createCallingWorld()

/** The history as an open chat keeps it. */
function lookAt(chat: string, { somebody, userId }: Caller) {
  const { backend: client, appState, now } = somebody.person.environment
  const histories = openCallHistories({
    client,
    appState,
    observeRecovery: somebody.observeMessengerRecovery,
    now,
  })
  // Has to run inside a test: what follow returns is called when that test finishes.
  onTestFinished(histories.follow(userId, chat, () => null))
  const { store } = histories.readerOf(userId, chat)
  // One line for each call, such as 'outgoing cancelled video', which anna sees where boris has
  // 'incoming missed video'.
  const calls = () =>
    store.getState().items.map(({ direction, outcome, mediaKind }) => `${direction} ${outcome} ${mediaKind}`)
  return { histories, calls, ids: () => store.getState().items.map(({ id }) => id) }
}

test('a call is in both histories as soon as it is over, and whoever hides it does so for himself alone', async () => {
  await i18n.changeLanguage('ru')
  const [anna, boris] = await Promise.all([world.arrive(), world.arrive()])
  const chat = await world.direct(anna, boris)
  const [hers, his] = [lookAt(chat, anna), lookAt(chat, boris)]

  await anna.calls.startCall(chat, 'video')
  await soonEqual(boris.phase, 'incoming')
  await anna.calls.hangUp()
  await soonEqual(hers.calls, ['outgoing cancelled video'])
  await soonEqual(his.calls, ['incoming missed video'])

  const recent = his.histories.recentCalls(() => [])
  await recent.refresh()
  // The recent list names the chat of each call and uses the same id as the history of that chat.
  expect(recent.store.getState().items).toMatchObject([{ conversationId: chat, id: his.ids()[0] }])

  await his.histories.remove(boris.userId, chat, his.ids())
  // The open history has dropped the call by the time remove settles, while the recent list is
  // refreshed before it is read.
  expect(his.calls()).toEqual([])
  await recent.refresh()
  expect(recent.store.getState().items).toEqual([])
  expect(hers.calls()).toHaveLength(1)
})
