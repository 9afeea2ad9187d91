type Formats = { time: Intl.DateTimeFormat; day: Intl.DateTimeFormat }

const formats = new Map<string, Formats>()

function formatsOf(locale: string): Formats {
  let made = formats.get(locale)
  if (!made) {
    made = {
      time: new Intl.DateTimeFormat(locale, { hour: '2-digit', minute: '2-digit' }),
      day: new Intl.DateTimeFormat(locale, { day: '2-digit', month: '2-digit' }),
    }
    formats.set(locale, made)
  }
  return made
}

/** How lists of chats tell a moment: today by its time, any other day by its date. `today` as `toDateString` has it. */
export function listTime(iso: string, locale: string, today: string): string {
  const moment = new Date(iso)
  if (Number.isNaN(moment.getTime())) return ''
  const { time, day } = formatsOf(locale)
  return moment.toDateString() === today ? time.format(moment) : day.format(moment)
}
