/*
 * Runs the window modules against an in-memory service and checks which messages stand in the
 * window after lost feeds, outages and scrolling. A test opens the chat, changes the service's
 * history or cuts it off, lets a probe, refresh or move run, and compares the numbers shown. A
 * message's number is both its id and its place in time, so a gap shows as missing numbers.
 */
import { expect, test } from 'vitest'
import { createStore } from 'zustand/vanilla'

import { createMatter } from '../../../lib/work/matter.ts'
import type { PageOptions } from '../../backend/messages.ts'
import { signedOutState } from '../../signedOut.ts'
import type { Message, MessengerState } from '../../types.ts'
import { createChats } from '../chats.ts'
import { createHolds } from '../holds.ts'
import { createIncoming } from '../incoming.ts'
import { createCurrentWindows } from './current.ts'
import { createDoubts, isBefore } from './doubts.ts'
import { createWindowMoves } from './moves.ts'
import { createProbe } from './probe.ts'

const CHAT = 'chat'
/**
 * Seconds after a fixed start, in ISO texts of one length, so comparing them with < orders them as
 * their numbers do.
 */
const time = (n: number) => new Date(Date.UTC(2026, 0, 1) + n * 1000).toISOString()
const message = (n: number) =>
  ({ id: `${n}`, conversationId: CHAT, senderId: 'anna', createdAt: time(n), status: 'sent' }) as Message
/**
 * The end is left out: range(180, 300) is the 120 numbers 180 to 299.
 */
const range = (from: number, to: number) => Array.from({ length: to - from }, (_, index) => from + index)

/** A chat with numbered messages at the service, and its window here. */
function createChat(length: number) {
  const store = createStore<MessengerState>(() => signedOutState)
  const chats = createChats({ store, matter: createMatter(() => true) })
  const holds = createHolds(Date.now)
  const history = range(0, length).map(message)
  const remembered: Message[] = []
  const service = {
    history,
    isThere: true,
    /** Between the service's look and its answer. */
    answering: async () => {},
    write: (count: number) => history.push(...range(history.length, history.length + count).map(message)),
  }
  const messages = {
    async loadEncryptedMessages(_: string, { limit = 300, before, after }: PageOptions = {}) {
      if (!service.isThere) throw new TypeError('fetch failed')
      // With `after` the page holds the oldest messages later than it, otherwise the newest ones.
      // It is picked before `answering` runs, so whatever a test changes there is missing from
      // this page.
      const found = after
        ? history.filter(({ createdAt }) => createdAt > after.createdAt).slice(0, limit)
        : history.filter((one) => !before || isBefore(one, before)).slice(-limit)
      await service.answering()
      return found
    },
    loadEncryptedMessageById: async (_: string, id: string) => history.find((one) => one.id === id) ?? null,
    loadConversationMessageHead: async () => ({ ...history.at(-1)!, created_at: '', edited_at: null }),
  }
  const states = { refreshDeliveryStates: async () => {}, reloadMessageReactions: async () => {} }
  const cache = {
    page: async (_: string, before = message(9999), limit = 80) =>
      remembered.filter(({ createdAt }) => createdAt < before.createdAt).slice(-limit),
    persist: async () => {},
  }
  // A function, because `moves` is created further down and needs `current`, which is built from
  // these parts. Calling it before then would throw.
  const viewport = () => moves.viewport()
  const common = {
    chats,
    holds,
    messages,
    states,
    viewport,
    cache: () => cache,
    cacheOpened: async () => null,
    now: Date.now,
  }
  const doubts = createDoubts(common as never)
  const shared = { ...common, doubts } as never as Parameters<typeof createWindowMoves>[0] &
    Parameters<typeof createCurrentWindows>[0]
  const current = createCurrentWindows(shared)
  const moves: ReturnType<typeof createWindowMoves> = createWindowMoves({ ...shared, current })
  const incoming = createIncoming({ ...shared, current, userId: 'anna' } as never)
  const append = (one: Message) => chats.setWindow(CHAT, [...chats.window(CHAT), one])
  const probe = createProbe({
    ...shared,
    current,
    reconcileIncomingMessage: async () => append(history.at(-1)!),
  })
  const shown = () => chats.window(CHAT).map(({ id }) => Number(id))
  /** What people read, or the number where nobody has changed it. */
  const words = () => chats.window(CHAT).map(({ id, plaintext }) => plaintext ?? Number(id))
  return { service, remembered, chats, current, moves, probe, incoming, append, shown, words }
}

// The window holds 0 to 99 when 299 is appended right behind 99. Loading only what follows 299
// would hide 100 to 298, so the 120 newest replace the window.
test('a text sent before the feed is back hides nothing of what was missed', async () => {
  const { service, current, append, shown } = createChat(100)
  await current.ensureConversationMessages(CHAT)
  service.write(200)
  append(service.history.at(-1)!) // one's own
  current.distrust()
  await current.ensureConversationMessages(CHAT)
  expect(shown()).toEqual(range(180, 300))
})

test('a feed that died silently hides nothing either', async () => {
  const { service, current, probe, shown } = createChat(100)
  await current.ensureConversationMessages(CHAT)
  service.write(200)
  await probe(CHAT)
  expect(shown()).toEqual(range(180, 300))
})

// The window is 380 to 499 and the newest page 580 to 699, so what is loaded from before 380 must
// not be joined to that page. The next step back starts at 580 and brings 280 to 579.
test('who scrolls up while the newest messages load finds no gap later', async () => {
  const { service, current, moves, shown } = createChat(500)
  await current.ensureConversationMessages(CHAT)
  service.write(200)
  current.distrust()
  service.answering = async () => {
    // Reset first, since the load started here passes through the same hook and would start
    // another.
    service.answering = async () => {}
    await moves.loadEarlierConversationMessages(CHAT)
  }
  await current.ensureConversationMessages(CHAT)
  expect(shown()).toEqual(range(580, 700))
  await moves.loadEarlierConversationMessages(CHAT)
  expect(shown()).toEqual(range(280, 700))
})

// Going to 100 shows 60 messages on either side, with the unsent 500 behind them. Once sent, it
// must not count as the point up to which all is loaded, or 161 to 499 would be skipped.
test('what is sent while one reads further up hides nothing on the way back', async () => {
  const { service, chats, current, moves, shown, append } = createChat(500)
  await current.ensureConversationMessages(CHAT)
  append({ ...message(500), status: 'sending' })
  await moves.showConversationMessage(CHAT, '100')
  expect(shown()).toEqual([...range(40, 161), 500])
  service.write(1)
  chats.changeMessage(CHAT, '500', (copy) => ({ ...copy, status: 'sent' }))
  while (chats.history(CHAT).hasLater) await moves.loadLaterConversationMessages(CHAT)
  expect(shown()).toEqual(range(40, 501))
})

test('what was shown from this computer while the line was down gets its missing parts when it is back', async () => {
  const { service, remembered, current, moves, probe, shown } = createChat(600)
  // The cache ends at 299 and the window starts at 480, so the step back without the service
  // leaves 300 to 479 open.
  remembered.push(...range(0, 300).map(message))
  await current.ensureConversationMessages(CHAT)
  service.isThere = false
  await moves.loadEarlierConversationMessages(CHAT)
  expect(shown()).toEqual([...range(0, 300), ...range(480, 600)])
  service.isThere = true
  await probe(CHAT)
  await expect.poll(shown).toEqual(range(0, 600))
})

// Here 300 to 1879 is missing. Who reads at 1999 keeps the 120 newest and the 300 before them; who
// reads at 150 keeps the cached part, and `hasLater` says that more follows.
test.each([
  ['at the end', 1999, range(1580, 2000)],
  ['further up', 150, range(0, 300)],
])('where too much is missing, the window stays with who reads %s', async (_, visible, expected) => {
  const { service, remembered, chats, current, moves, shown } = createChat(2000)
  remembered.push(...range(0, 300).map(message))
  await current.ensureConversationMessages(CHAT)
  service.isThere = false
  await moves.loadEarlierConversationMessages(CHAT)
  moves.setHistoryViewport(CHAT, [`${visible}`])
  service.isThere = true
  await current.refreshConversationMessages(CHAT)
  await expect.poll(shown).toEqual(expected)
  expect(chats.history(CHAT).hasLater).toBe(visible < 300)
})

test('after an outage the whole window shows what the service has, wherever it stands', async () => {
  const { service, current, moves, words } = createChat(500)
  const changeDuringOutage = (edited: number, deleted: number) => {
    const edit = { plaintext: 'new', editedAt: time(9999) }
    // A new object, because pages hand out the history's own objects and an edit in place could
    // reach the window by itself. Indexes equal ids here, as the second call stays below the 200
    // that the first one deleted.
    service.history.splice(edited, 1, { ...service.history[edited], ...edit })
    service.history.splice(deleted, 1)
    current.distrust()
  }
  await current.ensureConversationMessages(CHAT)
  await moves.loadEarlierConversationMessages(CHAT)
  changeDuringOutage(100, 200)
  await current.refreshConversationMessages(CHAT)
  await expect.poll(words).toEqual([...range(80, 100), 'new', ...range(101, 200), ...range(201, 500)])

  await moves.showConversationMessage(CHAT, '30')
  changeDuringOutage(10, 20)
  await current.refreshConversationMessages(CHAT)
  await expect.poll(words).toEqual([...range(0, 10), 'new', ...range(11, 20), ...range(21, 91)])
})

test('what is written and changed while a chat is being opened stands there at once', async () => {
  const { service, current, incoming, words } = createChat(10)
  // The page was picked without these two changes: its old 3 must not overwrite the edit, and 10,
  // which the history never gets, must still be shown.
  service.answering = async () => {
    incoming.messageChanged({ ...message(3), plaintext: 'new', editedAt: time(99) })
    incoming.messageArrived(message(10))
  }
  await current.ensureConversationMessages(CHAT)
  expect(words()).toEqual([0, 1, 2, 'new', ...range(4, 11)])
})
