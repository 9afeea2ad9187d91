/*
 * Checks when a kept picture is found again and when it is dropped. Pictures go in through keep
 * and come out through of. In between, a removal case calls a captured listener by hand or raises
 * the room epoch, which is compared only when a picture is read.
 */
import { expect, test } from 'vitest'

import type { Message } from '../../messaging/index.ts'
import { createStills } from './stills.ts'

const film = (id: string, encryptedPath?: string) =>
  ({ id, conversationId: 'chat', attachment: { localUri: `uri of ${id}`, encryptedPath } }) as Message

function setUp() {
  const listeners: Record<string, (...event: string[]) => void> = {}
  // Stands in for the observers: the listener is filed under its name, so a test can fire it
  // through tell. Nothing here unsubscribes, hence the empty function.
  const listen = (name: string) => (listener: (...event: never[]) => void) => {
    listeners[name] = listener as (...event: string[]) => void
    return () => {}
  }
  let roomEpoch = 0
  const stills = createStills({
    activeLocalCache: () => ({ roomEpoch: () => roomEpoch }) as never,
    observeMessageRemovals: listen('removed'),
    observeCacheEvictions: listen('evicted'),
    observeMediaClears: listen('cleared'),
    observeCacheEnds: listen('ended'),
  })
  return { stills, tell: listeners, clearRoom: () => void (roomEpoch += 1) }
}

test.each<[string, (world: ReturnType<typeof setUp>) => void]>([
  ['its message', ({ tell }) => tell.removed('cache', 'a')],
  ['its file', ({ tell }) => tell.evicted('uri of a')],
  ['all files', ({ tell }) => tell.cleared('cache')],
  ['the account', ({ tell }) => tell.ended()],
  ['the history', ({ clearRoom }) => clearRoom()],
])('a still goes with %s', (_, remove) => {
  const world = setUp()
  world.stills.keep(film('a'), 'image')
  expect(world.stills.of(film('a'))).toBe('image')
  remove(world)
  expect(world.stills.of(film('a'))).toBeUndefined()
})

// While the film has no encrypted path its still names no file and fits any later path. Kept again
// under 'sent' it names "sent:", which differs from "another:".
test('a still outlasts the sending of its film, and belongs to that file alone', () => {
  const { stills } = setUp()
  stills.keep(film('a'), 'own')
  expect(stills.of(film('a', 'sent'))).toBe('own')
  stills.keep(film('a', 'sent'), 'received')
  expect(stills.of(film('a', 'another'))).toBeUndefined()
})

test('there are no more than 32, and what was in view last is among them', () => {
  const { stills } = setUp()
  // Ids 0 to 31 fill all 32 places. inView moves 0 to the end, so 1 is now the oldest and makes
  // room for the new one.
  for (let index = 0; index < 32; index++) stills.keep(film(`${index}`), 'image')
  stills.inView(['0'])
  stills.keep(film('new'), 'image')
  expect(['0', '1', '2', 'new'].map((id) => !!stills.of(film(id)))).toEqual([true, false, true, true])
})
