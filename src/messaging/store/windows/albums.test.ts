/*
 * Puts two albums with gaps into one chat and lets repairAlbums look for the rest. One is Anna's,
 * of which the service still has one more photo; the other is Eve's, which uses the same album id
 * and names messages that aren't hers. The test waits until both gaps are settled, then checks
 * which photo was handed on and that nothing counts as deleted.
 */
import { expect, test, vi } from 'vitest'
import { createStore } from 'zustand/vanilla'

import { createMatter } from '../../../lib/work/matter.ts'
import { signedOutState } from '../../signedOut.ts'
import type { Message, MessengerState } from '../../types.ts'
import { createChats } from '../chats.ts'
import { createHolds } from '../holds.ts'
import { repairAlbums } from './albums.ts'

function photo(id: string, senderId: string, albumId: string, ...members: string[]) {
  const items = members.map((messageId) => ({ messageId, width: 1, height: 1 }))
  const attachment = { id, kind: 'image', album: { id: albumId, index: 0, items } }
  return { id, senderId, conversationId: 'chat', createdAt: id, attachment } as Message
}

test('an album is completed, and one that names photos of others takes nothing from them', async () => {
  const holiday = ['anna 1', 'anna 2', 'anna 3']
  const service = [photo('anna 2', 'anna', 'holiday', ...holiday)]
  const store = createStore<MessengerState>(() => signedOutState)
  const chats = createChats({ store, matter: createMatter(() => true) })
  const holds = createHolds(Date.now)
  // Ids it doesn't know are simply left out of the answer, which is how the repair learns that a
  // photo is gone.
  const loadEncryptedImageMessages = vi.fn(async (_: string, ids: readonly string[]) =>
    service.filter(({ id }) => ids.includes(id)),
  )
  const found: string[] = []
  const stop = repairAlbums({
    store,
    chats,
    holds,
    messages: { loadEncryptedImageMessages },
    found: ({ id }) => found.push(id),
  })
  const forged = photo('eve 1', 'eve', 'holiday', 'eve 1', 'anna 2', 'text of another chat')
  chats.setWindow('chat', [photo('anna 1', 'anna', 'holiday', ...holiday), forged])

  const unavailable = () => chats.window('chat').map((message) => message.unavailableAlbumIds)
  // Anna's album lacks only anna 3, as anna 2 was loaded. For Eve's album anna 2 is missing
  // although it was loaded, because its sender is another.
  await vi.waitFor(() => expect(unavailable()).toEqual([['anna 3'], ['anna 2', 'text of another chat']]))
  expect(found).toEqual(['anna 2'])
  // Being unavailable in one album must not mark a message as deleted elsewhere.
  expect(['anna 2', 'text of another chat'].filter(holds.deleted.has)).toEqual([])
  stop()
})
