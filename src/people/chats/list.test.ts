import { expect, test } from 'vitest'
import { listTime } from './listTime.ts'

test('today by its time, other days by their date', () => {
  const now = new Date(2026, 9, 15, 0, 1)
  expect(listTime(new Date(2026, 9, 15, 0, 0).toISOString(), 'ru', now)).toBe('00:00')
  expect(listTime(new Date(2026, 9, 14, 23, 59).toISOString(), 'ru', now)).toBe('14.10')
  expect(listTime('', 'ru', now)).toBe('')
})
