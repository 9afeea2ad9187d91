import { expect, test } from 'vitest'
import { i18n, loadLanguage } from '../../i18n/index.ts'
import { listTime } from './listTime.ts'
import { previewText } from './previewText.ts'

test('today by its time, other days by their date', () => {
  const now = new Date(2026, 9, 15, 0, 1)
  expect(listTime(new Date(2026, 9, 15, 0, 0).toISOString(), 'ru', now)).toBe('00:00')
  expect(listTime(new Date(2026, 9, 14, 23, 59).toISOString(), 'ru', now)).toBe('14.10')
  expect(listTime('', 'ru', now)).toBe('')
})

test('files are named by their kind', async () => {
  await loadLanguage('en')
  await i18n.changeLanguage('en')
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
