/*
 * Runs a whole messenger that has no service and uses it as a screen would: look, search, write,
 * forward, delete, clear. The steps share one store and build on each other, so their order
 * matters.
 */
import { expect, test, vi } from 'vitest'

import { createMessenger } from '../engine.ts'
import type { Environment } from '../environment.ts'
import { createMemoryStore } from '../testing/index.ts'

/** A build that names no service. */
const environment: Environment = {
  backend: null,
  secure: createMemoryStore(),
  keyValue: createMemoryStore(),
  cache: null,
  fetch,
  now: Date.now,
  appState: { isActive: () => true, isForeground: () => true, observe: () => () => {} },
  notices: {
    isConversationOpen: () => true,
    activeConversation: () => null,
    messageArrived: async () => {},
    dismiss: () => {},
  },
  deviceName: '',
  language: () => 'ru',
}

test('without a service one can still look around and write', async () => {
  const messenger = createMessenger(environment)
  const state = () => messenger.store.getState()
  // The demo is loaded on demand, and loading turns false only when its chats are in the store.
  await vi.waitFor(() => expect(state().loading).toBe(false), { timeout: 10_000 })
  expect(state().conversations.map(({ id, unreadCount }) => [id, unreadCount])).toEqual([
    ['team', 3],
    ['alex', 0],
    ['maria', 0],
    ['family', 0],
  ])
  await messenger.searchContacts('@Alex')
  expect(state().contacts.map(({ id }) => id)).toEqual(['alex'])
  await messenger.searchContacts('space')
  // The demo person is called Space, and a search leaves oneself out.
  expect(state().contacts).toEqual([])

  // Without a service this changes only the actor; the demo chats stay.
  messenger.selectUser('guest')
  await messenger.sendText('maria', ' Привет ')
  expect(state().messages.maria).toMatchObject([{ plaintext: 'Привет', status: 'sent', senderId: 'guest' }])
  // Writing moved the chat from third place to the top.
  expect(state().conversations[0]).toMatchObject({ id: 'maria', lastMessage: 'Привет' })
  // One message is from Alex and one from the demo person, hence the two names below.
  await messenger.forwardMessages('family', state().messages.alex)
  expect(state().messages.family.map(({ forwardedFrom }) => forwardedFrom?.senderName)).toEqual([
    'Алекс',
    'Space',
  ])
  await expect(messenger.deleteMessages('alex', ['a1'])).rejects.toThrow('только свои')
  await messenger.clearHistory('maria')
  expect(messenger.getConversation('maria')?.lastMessage).toBe('Защищённый чат')
})
