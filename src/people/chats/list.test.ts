/*
 * Tests both helpers without a real clock: the day and the milliseconds are passed in.
 */
import { expect, test } from 'vitest'
import { listTime } from './listTime.ts'
import { createSeenOrder } from './seenOrder.ts'

test('today by its time, other days by their date', () => {
  // Months count from 0, so 9 is October and the day before reads 14.10.
  const today = new Date(2026, 9, 15).toDateString()
  expect(listTime(new Date(2026, 9, 15, 0, 0).toISOString(), 'ru', today)).toBe('00:00')
  expect(listTime(new Date(2026, 9, 14, 23, 59).toISOString(), 'ru', today)).toBe('14.10')
  expect(listTime('', 'ru', today)).toBe('')
})

test('a press is meant for the chat that stood there 300 ms before', () => {
  const order = createSeenOrder()
  order.shows(['anna', 'boris', 'vera'], 0)
  expect(order.chatAt(0, 10)).toBe('anna') // nothing else was ever seen
  // Less 300 ms, 1299 becomes 999, before this order, and gives anna; 1300 becomes exactly 1000
  // and already gives boris.
  order.shows(['boris', 'anna', 'vera'], 1000)
  order.shows(['vera', 'boris', 'anna'], 1200)
  expect([1299, 1300, 1499, 1500].map((time) => order.chatAt(0, time))).toEqual([
    'anna',
    'boris',
    'boris',
    'vera',
  ])
})
