/*
 * Checks that untilSent stays pending for one photo of an album until both photos are out. A store
 * with an empty room stands in for the messenger; each show call replaces the room's messages and
 * returns what the promise has delivered so far.
 */
import { createStore } from 'zustand/vanilla'
import { expect, test } from 'vitest'
import type { Message, MessengerState } from '../../../messaging/index.ts'
import { untilSent } from './untilSent.ts'

const items = ['one', 'two'].map((messageId) => ({ messageId, width: 1, height: 1 }))
const photo = (id: string, status: Message['status']) =>
  ({ id, status, attachment: { album: { id: 'album', index: 0, items } } }) as unknown as Message

test('an answer waits for all photos of an album, also where nobody has seen it yet', async () => {
  const store = createStore(() => ({ messages: {} }) as unknown as MessengerState)
  const states: unknown[] = []
  void untilSent({ store }, 'room', 'one').then((isThere) => states.push(isThere))
  const show = async (...room: Message[]) => {
    store.setState({ messages: { room } })
    // Setting the state runs the store's listeners at once, but then callbacks run as microtasks;
    // without this pause a resolved answer would be missing.
    await Promise.resolve()
    return [...states]
  }
  expect(await show()).toEqual([])
  expect(await show(photo('one', 'sending'), photo('two', 'sending'))).toEqual([])
  // A failed photo only marks the wait as failed, since it may still be sent again.
  expect(await show(photo('one', 'sent'), photo('two', 'failed'))).toEqual([])
  expect(await show(photo('one', 'sent'), photo('two', 'sent'))).toEqual([true])
})
