/*
 * Checks the rules of the trigger form without rendering anything: which texts are times, how
 * times are added and removed, and what can be saved.
 */
import { expect, test } from 'vitest'
import { canSave, formFrom, readTime, triggerFrom, withoutTime, withTime } from './trigger.ts'

test.each([
  ['9', '09:00'],
  ['9.5', '09:05'],
  [' 23:59 ', '23:59'],
  ...['', '24:00', '12:', ':30', '0930', '9:30:00', '-1', '9:60'].map((text) => [text, undefined]),
])('"%s" is the time %s', (text, time) => expect(readTime(text!)).toBe(time))

/**
 * The zone is given so that results don't depend on the device. With no times in the trigger, the
 * form starts with 09:00.
 */
const form = formFrom({ type: 'schedule', enabled: true }, 'Europe/Moscow')

test('times of every day are kept in order, never more than a day has hours, and never none', () => {
  const hours = Array.from({ length: 24 }, (_, hour) => `${hour}:00`)
  // Starts from a form that has 09:00 already, so hour 9 adds nothing and the result is 24 times,
  // not 25.
  const full = hours.reduce((filled, hour) => withTime(filled, 1, hour)!, form)
  expect(full.times).toHaveLength(24)
  expect(withTime(full, 1, '9:30')).toBeUndefined()
  // A known time is looked for before the limit is, so even a full form comes back as the same
  // object.
  expect(withTime(full, 1, '9')).toBe(full)
  expect(withoutTime(form, '09:00')).toBeUndefined()
})

test('days of the week take the place of daily times, which are still there afterwards', () => {
  const empty = { ...form, weekly: true }
  expect(canSave(empty, undefined)).toBe(false)
  // Friday goes in before Monday, to show that slots are sorted by day.
  const weekly = withTime(withTime(empty, 5, '9')!, 1, '9')!
  expect(triggerFrom(weekly, undefined)).toEqual({
    type: 'schedule',
    enabled: true,
    timezone: 'Europe/Moscow',
    times: ['09:00'],
    weeklySlots: [
      { day: 1, time: '09:00' },
      { day: 5, time: '09:00' },
    ],
    startsOn: '',
    endsOn: '',
  })
  expect(triggerFrom({ ...weekly, weekly: false }, undefined)).toMatchObject({
    times: ['09:00'],
    weeklySlots: [],
  })
})

test('nothing is saved that could never begin', () => {
  expect(canSave({ ...form, timezone: 'Europe/Moskau' }, undefined)).toBe(false)
  // An empty zone doesn't matter here, since canSave looks at the zone for schedules only.
  expect(canSave({ ...form, timezone: '', mode: 'event' }, 'stripe.payment')).toBe(true)
  expect(canSave({ ...form, mode: 'event' }, undefined)).toBe(false)
  expect(() => triggerFrom({ ...form, startsOn: '2027-02-02', endsOn: '2027-02-01' }, undefined)).toThrow()
})
