import { expect, test } from 'vitest'
import { createStore } from 'zustand/vanilla'

import { createMatter } from '../../../lib/work/matter.ts'
import type { ConversationPreview } from '../../backend/conversationList.ts'
import type { LocalCache } from '../../cache/index.ts'
import { signedOutState } from '../../signedOut.ts'
import type { Conversation, Message, MessengerState } from '../../types.ts'
import { createChats } from '../chats.ts'
import { createHolds } from '../holds.ts'
import { createIncoming } from '../incoming.ts'
import { createListRefresh } from './refresh.ts'

const time = (minute: number) => new Date(Date.UTC(2026, 0, 1, 12, minute)).toISOString()
const chat = (id: string, change: Partial<Conversation> = {}) =>
  ({ id, lastMessage: 'Защищённый чат', unreadCount: 0, updatedAt: time(0), ...change }) as Conversation
const shownChat = (id: string) => chat(id, { lastMessage: 'Привет', lastMessageKind: 'text' })

/** A service with two chats, and what happens while it answers. */
function createRefresh(conversations: Conversation[]) {
  const store = createStore<MessengerState>(() => ({ ...signedOutState, conversations }))
  const matter = createMatter(() => true)
  const chats = createChats({ store, matter })
  const holds = createHolds(Date.now)
  const kept: string[][] = []
  const service = {
    list: [chat('a', { updatedAt: time(5) }), chat('b')],
    unread: new Map<string, number>(),
    count: async () => new Map(service.unread),
    previews: async () =>
      new Map<string, ConversationPreview>(
        ['a', 'b'].map((id) => [id, { plaintext: 'Привет', kind: 'text', createdAt: time(0) }]),
      ),
    /** What comes after the first part of a long list. */
    rest: async () => {},
    /** Between its first answer and the previews. */
    meanwhile: () => {},
  }
  const { refresh } = createListRefresh({
    chats,
    holds,
    matter,
    list: {
      loadEncryptedConversations: async (came: (part: Conversation[]) => void) => {
        came(service.list)
        await service.rest()
        return service.list
      },
      loadUnreadConversationCounts: () => service.count(),
      loadEncryptedConversationPreviews: async () => {
        service.meanwhile()
        return service.previews()
      },
    } as never,
    cache: () => ({ reconcileRooms: async (ids) => void kept.push([...ids]) }) as LocalCache,
    retentionChanged: () => {},
    autoDeletes: () => {},
    now: Date.now,
  })
  const shown = () => chats.get().conversations.map(({ id, lastMessage }) => `${id}: ${lastMessage}`)
  return { chats, holds, service, refresh, shown, kept }
}

test('a first start shows the last words of every chat, also of one that was renamed since', async () => {
  const { refresh, shown } = createRefresh([])
  await refresh()
  expect(shown()).toEqual(['a: Привет', 'b: Привет'])
})

test('what has come of a long list is shown while the rest is on its way, and stays when it gets lost', async () => {
  const { refresh, shown, service, chats } = createRefresh([])
  const line = Promise.withResolvers<void>()
  service.rest = () => line.promise
  const loaded = refresh()
  await expect.poll(shown).toEqual(['a: Привет', 'b: Привет'])
  line.reject(new Error('fetch failed'))
  await loaded
  expect(shown()).toEqual(['a: Привет', 'b: Привет'])
  expect(chats.get()).toMatchObject({ loading: false, error: 'Не удалось загрузить чаты' })
})

test('previews that could not be loaded take no words from the list', async () => {
  const { refresh, shown, service } = createRefresh([shownChat('a'), shownChat('b')])
  service.previews = () => Promise.reject(new Error('fetch failed'))
  await refresh()
  expect(shown()).toEqual(['a: Привет', 'b: Привет'])
})

test('an empty chat keeps its greeting, and says no longer that it waits for a key once that came', async () => {
  const waiting = chat('b', { lastMessage: 'Ключ ожидает устройство', keyMissing: true })
  const { refresh, shown, service, chats } = createRefresh([chat('a', { lastMessage: 'Привет!' }), waiting])
  service.previews = async () => new Map()
  await refresh()
  expect(shown()).toEqual(['a: Привет!', 'b: Защищённый чат'])
  expect(chats.conversation('b')?.keyMissing).toBeFalsy()
})

test('a chat that is being left is away, and whole again when the service refuses', async () => {
  const { refresh, shown, service, chats, holds, kept } = createRefresh([shownChat('a'), shownChat('b')])
  holds.left.add('a', Infinity)
  chats.setList([shownChat('b')])
  service.meanwhile = () => {
    holds.left.release('a')
    chats.setList([shownChat('a'), shownChat('b')])
  }
  await refresh()
  expect(shown()).toEqual(['a: Привет', 'b: Привет'])
  expect(kept).toEqual([['a', 'b']])

  service.meanwhile = () => {
    holds.left.add('a', Infinity)
    chats.setList([shownChat('b')])
  }
  await refresh()
  expect(shown()).toEqual(['b: Привет'])
})

test('what arrives while its chat is first listed is counted', async () => {
  const { refresh, service, chats, holds } = createRefresh([])
  const incoming = createIncoming({
    chats,
    holds,
    current: { heard: () => {} },
    notices: { messageArrived: async () => {} },
    cache: () => null,
    userId: 'me',
    now: Date.now,
  } as never)
  // Its event comes before the chat's own row, and after the service has counted.
  service.list.push(chat('new'))
  const count = service.count
  service.count = async () => {
    const counted = await count()
    incoming.messageArrived({
      id: '1',
      conversationId: 'new',
      senderId: 'anna',
      createdAt: time(9),
    } as Message)
    service.unread.set('new', 1)
    return counted
  }
  await refresh()
  await expect.poll(() => chats.conversation('new')?.unreadCount).toBe(1)
})
