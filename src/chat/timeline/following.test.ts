/*
 * Runs the parts that follow a chat without any component: where the list is sent, what counts as
 * read, when the chat is refreshed and when pages are loaded. Each part gets a small hand-made
 * messenger, and the fake clock moves only when a test advances it. Most tests therefore depend on
 * the exact order of calls and of time steps.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'

import type { Message } from '../../messaging/index.ts'
import { createFollow } from './follow.ts'
import { createPaging } from './history/paging.ts'
import { createReading } from './history/reading.ts'
import { createSync } from './history/sync.ts'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/**
 * The id doubles as the seconds of `createdAt`, and times are compared as strings, so ids that are
 * used for order need two digits: '02' comes before '05'.
 */
const message = (id: string, senderId: string, status: Message['status'] = 'sent') =>
  ({ id, senderId, status, createdAt: `2026-10-14T10:00:${id}` }) as Message

function setUpFollow({ isShifted = false, found = true } = {}) {
  const state = { isShown: true, isShifted }
  const alerts: string[] = []
  // The lookup stays open until `find()` is called, which lets a test change things while a jump
  // is under way.
  const lookup = Promise.withResolvers<boolean>()
  const follow = createFollow({
    conversationId: 'c',
    userId: 'me',
    messenger: {
      showConversationMessage: () => lookup.promise,
      showLatestConversationMessages: async () => void (state.isShifted = false),
    },
    isShifted: () => state.isShifted,
    isShown: () => state.isShown,
    endSearch: () => {},
    showAlert: (_, text) => void alerts.push(text),
  })
  return { follow, state, alerts, find: () => lookup.resolve(found), see: () => follow.store.getState() }
}

test('what others write while one reads further up is counted, until one is back', () => {
  const { follow, see } = setUpFollow()
  const window = [message('01', 'boris')]
  const arrive = (id: string, senderId: string) => {
    window.push(message(id, senderId))
    follow.messagesChanged([...window])
    return see().unseen
  }
  expect(arrive('02', 'boris')).toBe(0)
  follow.moved(false)
  // Leaving the end at '02' sets the limit of what was seen. '03' and '05' lie beyond it, while
  // one's own '04' adds nothing: 1, 1, 2.
  expect([arrive('03', 'boris'), arrive('04', 'me'), arrive('05', 'boris')]).toEqual([1, 1, 2])
  follow.messagesChanged([message('00', 'boris'), ...window.slice(0, -1)]) // an older page, and one taken back
  expect(see().unseen).toBe(1)
  follow.moved(true)
  expect(see().unseen).toBe(0)
})

test('a text that could not be sent stands last with an old time, and hides nobody else from the count', () => {
  const { follow, see } = setUpFollow()
  const failed = message('02', 'me', 'failed')
  follow.messagesChanged([message('01', 'boris'), message('05', 'boris'), failed])
  follow.moved(false)
  // The limit is taken from '05', the last message that does not wait. Taken from the failed one
  // it would be '02', and '05' would count as unseen.
  expect(see().unseen).toBe(0)
  follow.messagesChanged([message('01', 'boris'), message('05', 'boris'), message('06', 'boris'), failed])
  expect(see().unseen).toBe(1)
})

test('whatever is sent from here leads to the newest message, what comes from elsewhere never does', () => {
  const { follow, see } = setUpFollow()
  const window = [message('01', 'boris'), message('02', 'me', 'failed')]
  // The first list only records what waits already, so the old failed message causes no jump.
  follow.messagesChanged(window)
  follow.moved(false)
  // Waiting and new, yet left out because it carries an agent.
  const byAgent = { ...message('04', 'me', 'sending'), agent: { id: 'editor' } } as Message
  follow.messagesChanged([...window, message('03', 'boris'), message('04', 'me'), byAgent])
  expect(see().target).toBeNull()
  follow.messagesChanged([...window, message('05', 'me', 'sending')])
  // No await is needed: the target is set before `jumpToLatest` first waits for anything.
  expect(see().target).toEqual({ to: 'newest' })
})

test('a jump leads to the message and marks it for a moment', async () => {
  const { follow, find, see } = setUpFollow()
  const jump = follow.jumpToMessage('a')
  find()
  await jump
  const { target } = see()
  expect(target).toMatchObject({ to: 'message', id: 'a' })
  // It has to be the very object from the store, since `arrived` compares by identity and ignores
  // an equal copy.
  follow.arrived(target!)
  expect(see()).toMatchObject({ target: null, highlighted: 'a' })
  vi.advanceTimersByTime(2500)
  expect(see().highlighted).toBeNull()
})

test('a jump that is overtaken, or whose chat was left, moves nothing; one to nowhere says so', async () => {
  const overtaken = setUpFollow()
  const jump = overtaken.follow.jumpToMessage('a')
  await overtaken.follow.jumpToLatest()
  overtaken.find()
  await jump
  // The list is at the newest message and not shifted, so `jumpToLatest` sets no target of its
  // own. One that appeared here could only come from the overtaken jump.
  expect(overtaken.see().target).toBeNull()

  for (const isShown of [true, false]) {
    const { follow, state, alerts, find, see } = setUpFollow({ found: false })
    const lost = follow.jumpToMessage('a')
    // Changed after the jump began, because whether the chat is shown is asked again once the
    // lookup ends.
    state.isShown = isShown
    find()
    await lost
    expect([see().target, alerts.length]).toEqual([null, isShown ? 1 : 0])
  }
})

test('what was seen is told once, and again only when that failed or nobody was looking', async () => {
  const told: string[][] = []
  let fails = true
  let isLookedAt = false
  const reading = createReading({
    conversationId: 'c',
    messenger: {
      async markConversationRead(_, ids) {
        told.push([...ids])
        if (fails) throw new Error('offline')
      },
    },
    isLookedAt: () => isLookedAt,
    now: Date.now,
  })
  reading.inView(['a', 'b'])
  await vi.advanceTimersByTimeAsync(20_000)
  // The timer ran out after 300 ms, found nobody looking and was not set again.
  expect(told).toEqual([])

  isLookedAt = true
  reading.lookedAtAgain()
  await vi.advanceTimersByTimeAsync(0)
  fails = false
  // The first attempt failed, and the same two ids go out again after the pause of 5000 ms.
  await vi.advanceTimersByTimeAsync(5000)
  expect(told).toEqual([
    ['a', 'b'],
    ['a', 'b'],
  ])
  reading.inView(['b', 'c'])
  reading.inView(['b', 'c', 'd'])
  await vi.advanceTimersByTimeAsync(20_000)
  // The second call replaces the timer of the first, so one message goes out, without 'b', which
  // was told before.
  expect(told.slice(2)).toEqual([['c', 'd']])

  // Each new id would put the telling off by 300 ms, but never past 1000 ms from the first. It
  // goes out once at 1000 ms, with '9' in view, and becomes the fourth entry. The next wait would
  // end at 1400 ms, after the loop.
  for (let id = 0; id < 12; id++) {
    reading.inView([String(id)]) // a burst leaves no pause
    await vi.advanceTimersByTimeAsync(100)
  }
  expect(told).toHaveLength(4)
})

test('recoveries in quick succession refresh a chat once; coming back to it never opens it anew', async () => {
  const calls: string[] = []
  const note = (name: string) => async () => void calls.push(name)
  // Filled in by `start()`, which registers its listener; before that it does nothing.
  let recover = () => {}
  const start = createSync({
    conversationId: 'c',
    messenger: {
      ensureConversationMessages: note('open'),
      refreshConversationMessages: note('refresh'),
      probeConversationMessages: note('probe'),
      observeMessengerRecovery(listener) {
        recover = listener
        return () => {}
      },
    },
    appState: { isActive: () => true, observe: () => () => {} },
    now: Date.now,
  })
  const stop = start()
  recover()
  vi.advanceTimersByTime(2000)
  recover()
  vi.advanceTimersByTime(4000)
  recover()
  stop()
  vi.advanceTimersByTime(60_000)
  // Recoveries come at 0, 2000 and 6000 ms. The second falls within 5000 ms of the first and is
  // dropped; the probe is the tick at 5000 ms. After `stop()` a whole minute adds nothing.
  expect(calls).toEqual(['open', 'refresh', 'probe', 'refresh'])
  start()
  expect(calls.at(-1)).toBe('refresh')
})

test('a page that could not be loaded may be asked for again after a pause, and never twice at once', async () => {
  const load = vi.fn(async () => Promise.reject(new Error('offline')))
  const messenger = { loadEarlierConversationMessages: load, loadLaterConversationMessages: load }
  const { nearOldest } = createPaging({ conversationId: 'c', loadEarlierCalls: () => {}, messenger })
  const first = nearOldest()
  // The first call still holds the gate, also during its pause, so this one returns at once
  // without loading.
  expect(await nearOldest()).toBe(false)
  await vi.advanceTimersByTimeAsync(1500)
  expect([await first, load.mock.calls.length]).toEqual([true, 1])
  void nearOldest()
  // The gate opens before the first promise resolves, and `load` is called synchronously, so the
  // count is right without waiting.
  expect(load).toHaveBeenCalledTimes(2)
})
