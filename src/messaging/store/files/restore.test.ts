/*
 * Checks which files hydrateConversationMedia asks for, in what order and how many at once. Both
 * tests run it on a real store and real chats, with files objects that note each id they are asked
 * for. The results are read from those notes and, in the first test, from the window too.
 */
import { expect, test } from 'vitest'
import { createStore } from 'zustand/vanilla'

import { createMatter } from '../../../lib/work/matter.ts'
import { BrokenFileError, type WantedFile } from '../../backend/attachmentFiles.ts'
import { signedOutState } from '../../signedOut.ts'
import type { Message, MessageKind, MessengerState } from '../../types.ts'
import { createChats } from '../chats.ts'
import { createHolds } from '../holds.ts'
import { createMediaRestore } from './restore.ts'

/**
 * createdAt is the id, so '5' is the newest. With an encryptedPath and no localUri the file counts
 * as missing, and restored has to ask for it.
 */
const file = (id: string, kind: MessageKind) =>
  ({
    id,
    conversationId: 'chat',
    kind,
    createdAt: id,
    attachment: { id, kind, encryptedPath: id },
  }) as Message

test('files come photos first, newest first, and one that is lost holds up no other', async () => {
  const store = createStore<MessengerState>(() => signedOutState)
  const chats = createChats({ store, matter: createMatter(() => true) })
  const asked: string[] = []
  let [underWay, atMost] = [0, 0]
  const files = {
    async known({ id }: WantedFile) {
      asked.push(id)
      // The wait below keeps calls open side by side; without it atMost could not show the three
      // lanes.
      atMost = Math.max(atMost, ++underWay)
      await new Promise((resolve) => setTimeout(resolve, 1))
      underWay -= 1
      if (id === '5' || id === '4') throw new Error('gone')
      return `file ${id}`
    },
  }
  const { hydrateConversationMedia } = createMediaRestore({
    chats,
    files,
    holds: createHolds(Date.now),
  } as never)
  chats.setWindow('chat', [
    file('0', 'document'),
    file('1', 'video'),
    file('2', 'image'),
    file('3', 'audio'),
    file('4', 'image'),
    file('5', 'image'),
  ])
  await hydrateConversationMedia('chat')
  // '5' goes alone, then '4', '2' and '3' together, and '1' when a lane is free. The document '0'
  // is not asked for.
  expect([asked, atMost]).toEqual([['5', '4', '2', '3', '1'], 3])
  const shown = chats.window('chat').map(({ attachment }) => attachment?.localUri)
  expect(shown).toEqual([undefined, 'file 1', 'file 2', 'file 3', undefined, undefined])
})

test('a file that is not what its message says is fetched once, however many wait for it', async () => {
  const store = createStore<MessengerState>(() => signedOutState)
  const chats = createChats({ store, matter: createMatter(() => true) })
  const asked: string[] = []
  const { hydrateConversationMedia } = createMediaRestore({
    chats,
    files: {
      known: async () => undefined,
      async restore({ id }: WantedFile) {
        asked.push(id)
        await new Promise((resolve) => setTimeout(resolve, 1))
        throw new BrokenFileError()
      },
    },
    holds: createHolds(Date.now),
    progresses: { setFileTransferProgress() {} },
    keyOf: async () => new Uint8Array(),
  } as never)
  const ids = ['1', '2', '3', '4', '5', '6']
  chats.setWindow(
    'chat',
    ids.map((id) => file(id, 'image')),
  )
  const fetch = (priorityMessageIds: string[]) => hydrateConversationMedia('chat', { priorityMessageIds })
  await Promise.all([fetch(ids), fetch(ids.toReversed())])
  // By now each image is marked isBroken, so this round asks for none.
  await fetch(ids)
  // Sorted because the two opposite walks mix their order; an id fetched twice would make the list
  // longer.
  expect(asked.toSorted()).toEqual(ids)
})
