import { expect, test, vi } from 'vitest'
import { createStore } from 'zustand/vanilla'

import { createMatter } from '../../../lib/work/matter.ts'
import type { LocalCache } from '../../cache/index.ts'
import { signedOutState } from '../../signedOut.ts'
import type { Conversation, Message, MessengerState } from '../../types.ts'
import { createChats } from '../chats.ts'
import { createTrim } from './trim.ts'

const OPEN = 'chat 13'

function createOfficeDay() {
  // The times fall from 99 to 86, so chat 13, the open one, is the oldest and would be the first
  // to go by age.
  const chat = (_: unknown, n: number) => ({ id: `chat ${n}`, updatedAt: `${99 - n}` }) as Conversation
  const conversations = Array.from({ length: 14 }, chat)
  const window = (conversationId: string) =>
    Array.from({ length: 700 }, (_, n) => {
      const createdAt = new Date(n).toISOString()
      return { id: `${conversationId}/${n}`, conversationId, createdAt } as Message
    })
  const store = createStore<MessengerState>(() => ({ ...signedOutState, conversations }))
  const chats = createChats({ store, matter: createMatter(() => true) })
  for (const { id } of conversations) {
    chats.setWindow(id, window(id))
    chats.setHistory(id, { ready: true, hasEarlier: false })
  }
  const persist = vi.fn(async () => {})
  const trim = createTrim({
    chats,
    current: { forget: vi.fn() } as never,
    viewport: () => ({ conversationId: OPEN, messageIds: new Set([`${OPEN}/200`]) }),
    notices: { activeConversation: () => OPEN } as never,
    // An empty object will do: trimming only asks whether there is a cache, and writes through
    // persist.
    cache: () => ({}) as LocalCache,
    persist,
  })
  return { chats, trim, persist }
}

test('only the open chat and the newest ones stay, and what left is loaded anew', async () => {
  const { chats, trim } = createOfficeDay()
  await trim()
  const { messages } = chats.get()
  // The open chat takes one of the ten places, which leaves nine for the newest, chat 0 to chat 8.
  expect(Object.keys(messages).toSorted()).toEqual(
    [OPEN, ...Array.from({ length: 9 }, (_, n) => `chat ${n}`)].toSorted(),
  )
  expect(chats.history('chat 9')).toMatchObject({ ready: false, hasEarlier: true })
  // The last 80 of 700 stay, so the window begins at 620. Nothing was cut at its newer end.
  expect(messages['chat 0'].map(({ id }) => id).at(0)).toBe('chat 0/620')
  expect(chats.history('chat 0')).toMatchObject({ hasEarlier: true, hasLater: false })
  // Around what stands on screen.
  expect([messages[OPEN][0].id, messages[OPEN].length]).toEqual([`${OPEN}/50`, 600])
  // Messages 50 to 649 are left, so 50 were cut at each end and both flags must say so.
  expect(chats.history(OPEN)).toMatchObject({ hasEarlier: true, hasLater: true })
})

test('nothing leaves memory before it is written, nor while it changes', async () => {
  const { chats, trim, persist } = createOfficeDay()
  // The change comes while the write is running, so what was written may no longer be what would
  // be dropped, and this round gives up.
  persist.mockImplementationOnce(async () => chats.setWindow('chat 12', []))
  await trim()
  expect(Object.keys(chats.get().messages)).toHaveLength(14)
  persist.mockRejectedValueOnce(new Error('cache_disk_full'))
  await expect(trim()).rejects.toThrow()
  expect(Object.keys(chats.get().messages)).toHaveLength(14)
})
