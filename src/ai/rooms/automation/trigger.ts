// How a room's plan begins, as somebody sets it: by itself at certain times, or when something happens.
import { roomScheduleOptions } from '../../../../supabase/functions/_brain/rules/schedule.ts'
import type { RoomWorkflow, RoomWorkflowTrigger, WeeklySlot } from '../../data/index.ts'

const MOST_TIMES = 24

export type TriggerForm = {
  enabled: boolean
  mode: RoomWorkflowTrigger['type']
  timezone: string
  /** Of every day; kept while days of the week are chosen, and the other way round. */
  times: readonly string[]
  weekly: boolean
  slots: readonly WeeklySlot[]
  startsOn: string
  endsOn: string
}

export const deviceZone = () => Intl.DateTimeFormat().resolvedOptions().timeZone || 'UTC'

export function formFrom(trigger: Partial<RoomWorkflow['trigger']> = {}, zone = deviceZone()): TriggerForm {
  const { enabled, type = 'manual', timezone, times = [], weeklySlots = [], startsOn, endsOn } = trigger
  return {
    enabled: enabled === true,
    mode: type,
    timezone: timezone || zone,
    times: times.length ? times : ['09:00'],
    weekly: weeklySlots.length > 0,
    slots: weeklySlots,
    startsOn: startsOn ?? '',
    endsOn: endsOn ?? '',
  }
}

/** "9", "9.30" and "9:30" are times; undefined for what isn't one. */
export function readTime(text: string): string | undefined {
  const [hours, minutes = '0', ...rest] = text.trim().replace('.', ':').split(':')
  const isTime =
    !rest.length && /^\d+$/.test(hours) && /^\d+$/.test(minutes) && Number(hours) < 24 && Number(minutes) < 60
  return isTime
    ? `${String(Number(hours)).padStart(2, '0')}:${String(Number(minutes)).padStart(2, '0')}`
    : undefined
}

export function isTimeZone(text: string): boolean {
  try {
    return !!new Intl.DateTimeFormat('en', { timeZone: text })
  } catch {
    return false
  }
}

/** When it runs, on whatever days. */
export const runTimes = ({ weekly, slots, times }: TriggerForm): readonly string[] =>
  weekly ? [...new Set(slots.map(({ time }) => time))].toSorted() : times

const isSame = (a: WeeklySlot, b: WeeklySlot) => a.day === b.day && a.time === b.time

/** Undefined for what is no time, and for one too many. One that is there already changes nothing. */
export function withTime(form: TriggerForm, day: number, text: string): TriggerForm | undefined {
  const time = readTime(text)
  if (!time) return undefined
  const slot = { day, time }
  const isKnown = form.weekly ? form.slots.some((other) => isSame(other, slot)) : form.times.includes(time)
  if (isKnown) return form
  if ((form.weekly ? form.slots : form.times).length >= MOST_TIMES) return undefined
  return form.weekly
    ? {
        ...form,
        slots: [...form.slots, slot].toSorted((a, b) => a.day - b.day || (a.time < b.time ? -1 : 1)),
      }
    : { ...form, times: [...form.times, time].toSorted() }
}

/** Undefined for the last one. */
export function withoutTime(form: TriggerForm, gone: WeeklySlot | string): TriggerForm | undefined {
  if (typeof gone === 'string')
    return form.times.length > 1 ? { ...form, times: form.times.filter((time) => time !== gone) } : undefined
  return form.slots.length > 1
    ? { ...form, slots: form.slots.filter((slot) => !isSame(slot, gone)) }
    : undefined
}

const hasTimes = (form: TriggerForm) => isTimeZone(form.timezone) && runTimes(form).length > 0

/** Whether there is anything that could begin the plan. */
export const canSave = (form: TriggerForm, event: string | undefined) =>
  form.mode === 'schedule' ? hasTimes(form) : form.mode === 'event' ? !!event : true

/** What is saved; fails for dates that don't exist or end before they begin. */
export function triggerFrom(form: TriggerForm, event: string | undefined): RoomWorkflowTrigger {
  const { enabled, mode, timezone, weekly, slots, startsOn, endsOn } = form
  return {
    type: mode,
    enabled,
    ...(event !== undefined && { event }),
    timezone,
    times: [...runTimes(form)],
    ...roomScheduleOptions({ weeklySlots: weekly ? [...slots] : [], startsOn, endsOn }),
  }
}
