/*
 * Runs `createRoomActivity` against a bare store and a platform that merely records its watches.
 * The test changes the store to make the activity follow, and calls a recorded `tell` to play the
 * platform's answer.
 */
import { expect, test } from 'vitest'
import { createStore } from 'zustand/vanilla'
import type { RoomActivitySnapshot } from '../data/index.ts'
import { createRoomActivity } from './roomActivity.ts'

test('what the Brain does is followed in all AI rooms of whoever is signed in, and told to nobody else', () => {
  // Ids that begin with "ai" become AI rooms; "chat" gets no `aiRoom` and must not turn up in a
  // watch.
  const chats = (...ids: string[]) => ids.map((id) => ({ id, aiRoom: id.startsWith('ai') ? {} : undefined }))
  const store = createStore<object>(() => ({ actorId: 'anna', conversations: chats('ai-b', 'chat', 'ai-a') }))
  const watches: { rooms: string; tell: (snapshot: RoomActivitySnapshot) => void; isOver: boolean }[] = []
  const activity = createRoomActivity({
    messenger: { store } as never,
    appState: { isActive: () => true, observe: () => () => {} },
    platform: {
      watchRoomTaskActivity(actorId, rooms, tell) {
        const watch = { rooms: `${actorId}: ${rooms.join()}`, tell, isOver: false }
        watches.push(watch)
        // Disposing only leaves a mark, so `tell` can still be called on a watch that is over.
        return { refresh: async () => {}, setActive() {}, dispose: () => void (watch.isOver = true) }
      },
    },
  })
  const snapshot = { actorId: 'anna', available: true, rooms: { 'ai-a': { running: 1 } } }
  activity.start()
  watches[0].tell(snapshot)
  expect(activity.store.getState().snapshot).toBe(snapshot)
  // The same AI rooms in another order: the list is new, but the sorted rooms are equal, so no
  // second watch may open.
  store.setState({ conversations: chats('chat', 'ai-a', 'ai-b') })
  expect(watches.map(({ rooms }) => rooms)).toEqual(['anna: ai-a,ai-b'])

  store.setState({ actorId: 'boris', conversations: chats('ai-c') })
  // A late answer to Anna's watch, after Boris has signed in, must not reach the store.
  watches[0].tell(snapshot)
  expect(activity.store.getState().snapshot).toBeNull()
  expect(watches.map(({ rooms, isOver }) => [rooms, isOver])).toEqual([
    ['anna: ai-a,ai-b', true],
    ['boris: ai-c', false],
  ])
})
