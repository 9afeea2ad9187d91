/*
 * Checks that readConversation reads special kinds and a missing key from stored labels, yet
 * leaves lookalikes alone, such as a longer image caption or a real text.
 */
import { expect, test } from 'vitest'

import { readConversation } from './records.ts'

test.each([
  [{ lastMessageKind: 'image', lastMessage: 'Стикер 😺' }, { lastMessageKind: 'sticker' }],
  [{ lastMessageKind: 'image', lastMessage: 'Стикер на холодильнике' }, { lastMessageKind: 'image' }],
  [{ lastMessageKind: 'video', lastMessage: 'Видеосообщение' }, { lastMessageKind: 'videoNote' }],
  [{ lastMessage: 'Ключ ожидает устройство' }, { keyMissing: true }],
  [{ lastMessageKind: 'text', lastMessage: 'Ключ ожидает устройство' }, { lastMessageKind: 'text' }],
])('a row that an earlier version stored: %o', (row, read) => {
  // Spreading the row first demands that its other fields come back unchanged.
  expect(readConversation(JSON.stringify(row))).toEqual({ ...row, ...read })
})
