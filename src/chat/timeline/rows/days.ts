import type { Message } from '../../../messaging/index.ts'

type Moment = Pick<Message, 'createdAt'>

/** The day where the reader is, as a number that is the same for all of its moments. */
export function dayOf({ createdAt }: Moment): number {
  const date = new Date(createdAt)
  return (date.getFullYear() * 12 + date.getMonth()) * 31 + date.getDate()
}

const formats = new Map<string, { day: Intl.DateTimeFormat; dayAndYear: Intl.DateTimeFormat }>()

/** "14 октября", and the year when it isn't this one. */
export function chatDateLabel(timestamp: string, language: string, now = new Date()): string {
  let format = formats.get(language)
  if (!format) {
    format = {
      day: new Intl.DateTimeFormat(language, { day: 'numeric', month: 'long' }),
      dayAndYear: new Intl.DateTimeFormat(language, { day: 'numeric', month: 'long', year: 'numeric' }),
    }
    formats.set(language, format)
  }
  const date = new Date(timestamp)
  return (date.getFullYear() === now.getFullYear() ? format.day : format.dayAndYear).format(date)
}

const clocks = new Map<string, Intl.DateTimeFormat>()

export function messageTime({ createdAt }: Moment, language: string): string {
  let clock = clocks.get(language)
  if (!clock) {
    clock = new Intl.DateTimeFormat(language, { hour: '2-digit', minute: '2-digit' })
    clocks.set(language, clock)
  }
  return clock.format(new Date(createdAt))
}
