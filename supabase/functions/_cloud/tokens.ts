import { Refusal } from '../_platform/function.ts'
import type { Query } from '../_platform/platform.ts'
import { digest } from './digest.ts'

/** Longer than anybody guesses, and recognised by those who search code for forgotten secrets. */
const PREFIX = 'talvek_bot_'

/** What a bot's program proves itself with. Only its digest is kept. */
export async function newToken() {
  const bytes = crypto.getRandomValues(new Uint8Array(32))
  const token = PREFIX + Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join('')
  return { token, hash: await digest(token) }
}

export type Program = { id: string; token_hash: string; status: 'active' | 'paused' }

export const isBotToken = (token: string) => token.startsWith(PREFIX)

export async function programOf(query: Query, token: string): Promise<Program> {
  const [bot] = await query<Program>(
    `select id, token_hash, status from cloud.bots where token_hash = $1 and status <> 'deleted'`,
    [await digest(token)],
  )
  if (!bot) throw deadToken()
  return bot
}

export const deadToken = () =>
  new Refusal(401, 'Этот токен не действует. Новый выпускает мастер ботов.', 'UNAUTHORIZED')
