import type { Query } from '../_platform/platform.ts'
import { Refusal } from '../_platform/function.ts'
import { type Input, invalid, text } from './input.ts'

/** Blanks, whether seen or not, and marks that would turn the text beside a name around. */
const BLANK = /(?:[\s\p{Cc}\u200b\u2060]|\p{Bidi_Control})+/gu

/** What people call a bot or a channel. */
export function title(input: Input, field = 'name'): string {
  const name = text(input, field, 80).replaceAll(BLANK, ' ').trim()
  if (!name) throw invalid('Введите название.')
  return name
}

/** A unique name as people type it. Those of bots end in "bot", those of channels never do. */
export function username(input: Input, of: 'bot' | 'channel'): string {
  const name = text(input, 'username', 100).trim().toLowerCase()
  if (!/^[a-z][a-z0-9_]{4,31}$/.test(name))
    throw invalid('Имя состоит из 5–32 латинских букв, цифр и _ и начинается с буквы.')
  if (name.endsWith('bot') !== (of === 'bot'))
    throw invalid(
      of === 'bot' ? 'Имя бота должно оканчиваться на bot.' : 'На bot оканчиваются только имена ботов.',
    )
  return name
}

/** For good: whoever follows an old link never reaches a stranger. */
export async function takeName(query: Query, name: string, target: string) {
  const [taken] = await query(
    'insert into cloud.names (username, target_id) values ($1, $2) on conflict do nothing returning 1',
    [name, target],
  )
  if (!taken) throw isTaken()
}

/** Before somebody goes on with it. Whoever is quicker gets it all the same. */
export async function refuseTaken(query: Query, name: string) {
  const [taken] = await query('select 1 from cloud.names where username = $1', [name])
  if (taken) throw isTaken()
}

const isTaken = () => new Refusal(409, 'Это имя уже занято.', 'NAME_TAKEN')
