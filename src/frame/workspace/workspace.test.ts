/*
 * Covers the workspace's plain functions without rendering anything: the choice of the landing
 * chat, times in the list, previews of messages and the measures of the scrollbar's thumb. The
 * remembered chat and the language outlast a single call, so the order of steps inside those tests
 * matters.
 */
import { expect, test } from 'vitest'
import { i18n, loadLanguage } from '../../i18n/index.ts'
import { desktopChatFilter, desktopLandingChat, rememberDesktopChat } from './chatFilter.ts'
import { listTime } from './listTime.ts'
import { previewText } from './previewText.ts'
import { scrollbarThumb } from './scrollbarMetrics.ts'

test('a wide window lands on the chat that was left, if it is still there to see', () => {
  const chats = [
    { id: 'person', type: 'direct' as const },
    { id: 'group', type: 'group' as const },
  ]
  const landing = (actor: string, filter: string) =>
    desktopLandingChat(chats, actor, desktopChatFilter(filter))?.id

  expect(landing('anna', 'all')).toBe('person')
  // Remembered for this actor only: `boris` below still lands on the first chat. Where the filter
  // excludes the remembered group, as with `people`, the first chat that fits is taken.
  rememberDesktopChat('anna', 'group')
  expect(landing('anna', 'Groups')).toBe('group')
  expect(landing('anna', 'people')).toBe('person')
  expect(landing('anna', 'ai')).toBeUndefined()
  expect(landing('boris', 'all')).toBe('person')
})

test('today by its time, other days by their date', () => {
  // Month 9 is October. At one minute past midnight, a message two minutes old already belongs to
  // another day, so the calendar day decides and not the hours passed.
  const now = new Date(2026, 9, 15, 0, 1)
  expect(listTime(new Date(2026, 9, 15, 0, 0).toISOString(), 'ru', now)).toBe('00:00')
  expect(listTime(new Date(2026, 9, 14, 23, 59).toISOString(), 'ru', now)).toBe('14.10')
  expect(listTime('', 'ru', now)).toBe('')
})

test('files are named by their kind', async () => {
  // The texts must be loaded before the language is switched, or the names expected below wouldn't
  // be there.
  await loadLanguage('en')
  await i18n.changeLanguage('en')
  // The same word is translated as an image's caption but left alone in a text message, where
  // somebody may have typed it.
  const names = (
    [
      ['image', 'Стикер 😺'],
      ['image', 'IMG_1.jpg'],
      ['video', 'Видеосообщение'],
      ['text', 'Стикер'],
    ] as const
  ).map(([lastMessageKind, lastMessage]) => previewText({ lastMessageKind, lastMessage }, i18n.t))
  expect(names).toEqual(['Sticker 😺', 'Photo', i18n.t('videoNote.message'), 'Стикер'])
})

// No thumb where everything fits or nothing has been measured. An offset of 900 is held to 600 -
// 300 = 300, and the thumb takes 300 / 600 = 0.5 of the track. For 240 of 24,000 the share would
// be 0.01, but it doesn't go below 0.1.
test.each([
  [{ viewportWidth: 300, contentWidth: 300, offset: 0 }, undefined],
  [{ viewportWidth: 0, contentWidth: 300, offset: 0 }, undefined],
  [
    { viewportWidth: 300, contentWidth: 600, offset: 900 },
    { max: 300, current: 300, fraction: 0.5, start: 0.5 },
  ],
  [
    { viewportWidth: 240, contentWidth: 24_000, offset: 0 },
    { max: 23_760, current: 0, fraction: 0.1, start: 0 },
  ],
])('a scrollbar over %o', (metrics, thumb) => expect(scrollbarThumb(metrics)).toEqual(thumb))
