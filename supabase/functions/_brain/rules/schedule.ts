/*
 * Checks the schedule fields of a record and offers a schema for them that shares the slot limit
 * and the clock pattern. Each given field passes its own check before the two dates are compared,
 * and every refusal throws the same error. An absent field stays absent, while an empty list or an
 * empty string is kept as a value of its own.
 */
import type { RoomScheduleOptions, WeeklySlot } from './forms.ts'

const MOST_SLOTS = 24
const CLOCK = /^([01][0-9]|2[0-3]):[0-5][0-9]$/
const DATE = /^[0-9]{4}-[0-9]{2}-[0-9]{2}$/

/** The form of the three fields; what it can't say, `roomScheduleOptions` checks. */
export const ROOM_SCHEDULE_PROPERTIES = {
  weeklySlots: {
    type: 'array',
    maxItems: MOST_SLOTS,
    items: {
      type: 'object',
      additionalProperties: false,
      required: ['day', 'time'],
      properties: {
        day: { type: 'integer', minimum: 1, maximum: 7 },
        time: { type: 'string', pattern: CLOCK.source },
      },
    },
    description:
      'Optional exact weekly slots. ISO weekday 1=Monday through 7=Sunday, time in the supplied timezone. When nonempty, ONLY these day/time pairs run; times is their unique time list. Empty array explicitly switches to daily.',
  },
  startsOn: {
    type: 'string',
    pattern: '^$|^[0-9]{4}-[0-9]{2}-[0-9]{2}$',
    description: 'Optional inclusive first local date YYYY-MM-DD. Empty means no date bound.',
  },
  endsOn: {
    type: 'string',
    pattern: '^$|^[0-9]{4}-[0-9]{2}-[0-9]{2}$',
    description:
      'Optional inclusive final local date YYYY-MM-DD. No runs after this date. Empty means no date bound.',
  },
}

const invalid = () => new Error('room_workflow_schedule_invalid')

/** Of a trigger's record, what it says of weekdays and dates: checked, in order, and only what was given. */
export function roomScheduleOptions(record: {
  weeklySlots?: unknown
  startsOn?: unknown
  endsOn?: unknown
}): RoomScheduleOptions {
  const { weeklySlots, startsOn, endsOn } = record
  const options: RoomScheduleOptions = {
    ...(weeklySlots !== undefined && { weeklySlots: slotsOf(weeklySlots) }),
    ...(startsOn !== undefined && { startsOn: dateOf(startsOn) }),
    ...(endsOn !== undefined && { endsOn: dateOf(endsOn) }),
  }
  // Dates of fixed width sort as text just as they do in time. An empty bound is falsy and skips
  // the comparison; equal dates pass, giving a single day.
  if (options.startsOn && options.endsOn && options.startsOn > options.endsOn) throw invalid()
  return options
}

function slotsOf(value: unknown): WeeklySlot[] {
  if (!Array.isArray(value) || value.length > MOST_SLOTS) throw invalid()
  const slots = value.map((entry: unknown): WeeklySlot => {
    if (!entry || typeof entry !== 'object' || Array.isArray(entry)) throw invalid()
    const { day, time, ...others } = entry as Record<string, unknown>
    if (Object.keys(others).length || !Number.isInteger(day) || typeof time !== 'string') throw invalid()
    if ((day as number) < 1 || (day as number) > 7 || !CLOCK.test(time)) throw invalid()
    return { day: day as number, time }
  })
  // Two slots of day 1 at 08:00 share one key, so the set holds 1 against 2 slots.
  if (new Set(slots.map(({ day, time }) => `${day} ${time}`)).size < slots.length) throw invalid()
  // Equal pairs are gone by now, so the comparison needs no 0; two-digit hours let times compare
  // as text.
  return slots.toSorted((a, b) => a.day - b.day || (a.time < b.time ? -1 : 1))
}

function dateOf(value: unknown): string {
  if (value === '') return value
  if (typeof value !== 'string' || !DATE.test(value) || value < '0001-01-01') throw invalid()
  const instant = new Date(`${value}T00:00:00Z`)
  // The NaN check comes first because `toISOString` throws its own error on an invalid date.
  // Reading the date back catches days that roll over: 2023-02-29 would become 2023-03-01 and no
  // longer match.
  if (Number.isNaN(instant.getTime()) || instant.toISOString().slice(0, 10) !== value) throw invalid()
  return value
}
