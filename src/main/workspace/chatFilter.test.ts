/*
 * Checks which chat a wide window lands on, before and after one is remembered. The order counts,
 * as the memory belongs to the module.
 */
import { expect, test } from 'vitest'
import { desktopChatFilter, desktopLandingChat, rememberDesktopChat } from './chatFilter.ts'

test('a wide window lands on the chat that was left, if it is still there to see', () => {
  const chats = [
    { id: 'person', type: 'direct' as const },
    { id: 'group', type: 'group' as const },
  ]
  const landing = (actor: string, filter: string) =>
    desktopLandingChat(chats, actor, desktopChatFilter(filter))?.id

  expect(landing('anna', 'all')).toBe('person')
  rememberDesktopChat('anna', 'group')
  // `Groups` with a capital is no known filter and falls back to `all`.
  expect(landing('anna', 'Groups')).toBe('group')
  expect(landing('anna', 'people')).toBe('person')
  expect(landing('anna', 'ai')).toBeUndefined()
  // What anna left doesn't count for boris, who gets the first chat.
  expect(landing('boris', 'all')).toBe('person')
})
