/*
 * Runs `roomScheduleOptions` over a table of records, each row holding a title, the record and the
 * options expected from it. A null in the last place means that the record must be refused, and
 * every refusal is expected to carry the same message.
 */
import { expect, test } from 'vitest'
import { roomScheduleOptions } from './schedule.ts'

/**
 * Both parameters are `unknown` so that rows can pass wrong types, and `more` adds fields that a
 * slot may not have.
 */
const slot = (day: unknown, time: unknown, more = {}) => ({ day, time, ...more })

test.each<[string, object, object | null]>([
  ['nothing given', { type: 'schedule', times: ['09:00'] }, {}],
  ['an empty list', { weeklySlots: [] }, { weeklySlots: [] }],
  [
    'slots in the order of the week',
    { weeklySlots: [slot(7, '09:00'), slot(1, '18:30'), slot(1, '08:00')] },
    { weeklySlots: [slot(1, '08:00'), slot(1, '18:30'), slot(7, '09:00')] },
  ],
  ['null', { weeklySlots: null }, null],
  ['a slot twice', { weeklySlots: [slot(1, '08:00'), slot(1, '08:00')] }, null],
  ['day 8', { weeklySlots: [slot(8, '08:00')] }, null],
  ['a day as text', { weeklySlots: [slot('1', '08:00')] }, null],
  ['a third field', { weeklySlots: [slot(1, '08:00', { room: 1 })] }, null],
  ['an hour of one digit', { weeklySlots: [slot(1, '9:00')] }, null],
  ['midnight at the end', { weeklySlots: [slot(1, '24:00')] }, null],
  ['a leap day', { startsOn: '2024-02-29', endsOn: '' }, { startsOn: '2024-02-29', endsOn: '' }],
  ['a leap day in another year', { startsOn: '2023-02-29' }, null],
  ['the year 0', { startsOn: '0000-12-31' }, null],
  [
    'the first and the last day',
    { startsOn: '0001-01-01', endsOn: '9999-12-31' },
    { startsOn: '0001-01-01', endsOn: '9999-12-31' },
  ],
  ['an end before the start', { startsOn: '2027-01-02', endsOn: '2027-01-01' }, null],
])('%s', (_, record, options) => {
  // An empty object is truthy, so the row with nothing given is compared too; only null leads to
  // the check for an error.
  if (options) expect(roomScheduleOptions(record)).toEqual(options)
  else expect(() => roomScheduleOptions(record)).toThrow('room_workflow_schedule_invalid')
})
