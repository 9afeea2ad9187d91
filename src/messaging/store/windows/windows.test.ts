import { expect, test } from 'vitest'
import { createStore } from 'zustand/vanilla'

import { createMatter } from '../../../lib/work/matter.ts'
import type { PageOptions } from '../../backend/messages.ts'
import { signedOutState } from '../../signedOut.ts'
import type { Message, MessengerState } from '../../types.ts'
import { createChats } from '../chats.ts'
import { createHolds } from '../holds.ts'
import { createCurrentWindows } from './current.ts'
import { createWindowMoves } from './moves.ts'
import { createProbe } from './probe.ts'

const CHAT = 'chat'
const time = (n: number) => new Date(Date.UTC(2026, 0, 1) + n * 1000).toISOString()
const message = (n: number) =>
  ({ id: `${n}`, conversationId: CHAT, senderId: 'anna', createdAt: time(n), status: 'sent' }) as Message
const range = (from: number, to: number) => Array.from({ length: to - from }, (_, index) => from + index)

/** A chat with numbered messages at the service, and its window here. */
function createChat(length: number) {
  const store = createStore<MessengerState>(() => signedOutState)
  const chats = createChats({ store, matter: createMatter(() => true) })
  const holds = createHolds(Date.now)
  const history = range(0, length).map(message)
  const service = {
    history,
    /** Between the service's look and its answer. */
    answering: async () => {},
    write: (count: number) => history.push(...range(history.length, history.length + count).map(message)),
  }
  const messages = {
    async loadEncryptedMessages(_: string, { limit = 300, before, after }: PageOptions = {}) {
      const found = after
        ? history.filter(({ createdAt }) => createdAt > after.createdAt).slice(0, limit)
        : history.filter(({ createdAt }) => !before || createdAt < before.createdAt).slice(-limit)
      await service.answering()
      return found
    },
    loadEncryptedMessageById: async (_: string, id: string) => history.find((one) => one.id === id) ?? null,
    loadConversationMessageHead: async () => ({ ...history.at(-1)!, created_at: '', edited_at: null }),
  }
  const states = { refreshDeliveryStates: async () => {}, reloadMessageReactions: async () => {} }
  const shared = { chats, holds, messages, states, cache: () => null, now: Date.now } as never as Parameters<
    typeof createWindowMoves
  >[0]
  const current = createCurrentWindows(shared)
  const moves = createWindowMoves({ ...shared, current })
  const append = (one: Message) => chats.setWindow(CHAT, [...chats.window(CHAT), one])
  const probe = createProbe({
    ...shared,
    current,
    reconcileIncomingMessage: async () => append(history.at(-1)!),
  })
  const shown = () => chats.window(CHAT).map(({ id }) => Number(id))
  return { service, chats, current, moves, probe, append, shown }
}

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

test('who scrolls up while the newest messages load finds no gap later', async () => {
  const { service, current, moves, shown } = createChat(500)
  await current.ensureConversationMessages(CHAT)
  service.write(200)
  current.distrust()
  service.answering = async () => {
    service.answering = async () => {}
    await moves.loadEarlierConversationMessages(CHAT)
  }
  await current.ensureConversationMessages(CHAT)
  expect(shown()).toEqual(range(580, 700))
  await moves.loadEarlierConversationMessages(CHAT)
  expect(shown()).toEqual(range(280, 700))
})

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
