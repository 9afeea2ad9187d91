/*
 * Lets users manage the bots they own. Each change to an existing bot goes through `save`, which
 * matches the owner, writes the columns, reports to `noteBot` and returns the fresh record, so a
 * handler only checks its input and names what to set. `createBot` goes its own way: it takes the
 * username, inserts the row and returns the record with its token.
 */
import { Refusal } from '../../_platform/function.ts'
import { locate } from '../../_platform/locate.ts'
import type { BotResult, CloudBot, CloudCommand } from '../contract.ts'
import { flag, id, type Input, invalid, list, text } from '../input.ts'
import { change, type MethodCall, type MethodsOf, read } from '../method.ts'
import { takeName, title } from '../names.ts'
import { newToken } from '../tokens.ts'
import { noteBot } from '../updates.ts'
import { avatar } from './files.ts'

const LONGEST_DESCRIPTION = 1_000
const MOST_COMMANDS = 100

/**
 * Null columns are left out of the record, so a bot without a webhook has no `webhook_url`, while
 * `delivery_mode` still says `polling`. Neither the token's hash nor the webhook secret belongs in
 * here, as this goes to the caller.
 */
const RECORD = `jsonb_strip_nulls(jsonb_build_object('id', id, 'name', name, 'username', username,
  'description', description, 'commands', commands, 'webhook_url', webhook_url, 'avatar_file_id', avatar_file_id,
  'status', status, 'delivery_mode', case when webhook_url is null then 'polling' else 'webhook' end,
  'last_delivery_at', last_delivery_at, 'last_error', last_error))`

export const bots: MethodsOf<
  | 'bots.list'
  | 'bots.update'
  | 'setWebhook'
  | 'deleteWebhook'
  | 'bots.pause'
  | 'bots.rotateToken'
  | 'bots.delete'
> = {
  'bots.list': read(async ({ me, query }) => {
    const rows = await query<{ bot: CloudBot }>(
      `select ${RECORD} as bot from cloud.bots where owner_id = $1 and status <> 'deleted' order by created_at, id`,
      [me.id],
    )
    return rows.map(({ bot }) => bot)
  }),

  'bots.update': change(async (call) => {
    // An avatar is changed by itself: when its id is present, the other fields are neither read
    // nor saved.
    if (call.params['avatar_file_id'] !== undefined)
      return save(call, 'avatar_file_id = $3', [await avatar(call)])
    return save(call, 'name = $3, description = $4, commands = $5::text::jsonb', [
      title(call.params),
      text(call.params, 'description', LONGEST_DESCRIPTION).trim(),
      JSON.stringify(commands(call.params)),
    ])
  }),

  setWebhook: change(async (call) => {
    const url = await programAddress(call)
    const secret = text(call.params, 'secret_token', 256)
    if (!/^[\x21-\x7e]+$/.test(secret)) throw invalid('Секрет состоит из латинских букв, цифр и знаков.')
    // Values are numbered from $3, so the address is $3 and the sealed secret $4. The secret is
    // stored only in sealed form.
    const saved = await save(call, 'webhook_url = $3, webhook_secret = $4, last_error = null', [
      url,
      await call.platform.vault.seal(secret),
    ])
    // what another address didn't take is tried here at once
    await call.query(
      'update cloud.updates set attempts = 0, next_attempt_at = now() where bot_id = $1 and attempts > 0',
      [saved.bot.id],
    )
    return saved
  }),

  deleteWebhook: change((call) => save(call, 'webhook_url = null, webhook_secret = null, last_error = null')),

  'bots.pause': change((call) =>
    save(call, 'status = $3', [flag(call.params, 'paused') ? 'paused' : 'active']),
  ),

  'bots.rotateToken': change(async (call) => {
    // The row keeps just the hash, so this answer is where the new token can be read. Overwriting
    // the hash leaves nothing stored for the old one.
    const { token, hash } = await newToken()
    await save(call, 'token_hash = $3', [hash])
    return { token }
  }),

  'bots.delete': change(async (call) => {
    const bot = id(call.params, 'bot_id')
    // The row is changed before the confirmation is compared, because `save` is what finds the
    // username and proves ownership. A wrong confirmation throws, and the transaction of a change
    // takes the update back.
    const {
      bot: { username },
    } = await save(
      call,
      `status = 'deleted', token_hash = null, webhook_url = null, webhook_secret = null, avatar_file_id = null`,
    )
    if (call.params['confirmation'] !== username) throw invalid('Введите имя бота, чтобы удалить его.')
    await call.query('delete from cloud.updates where bot_id = $1', [bot])
    await call.query(`delete from cloud.members where actor_kind = 'bot' and actor_id = $1`, [bot])
    return {}
  }),
}

export async function createBot(
  { me, query }: Pick<MethodCall, 'me' | 'query'>,
  { name, username }: { name: string; username: string },
): Promise<BotResult> {
  const bot = crypto.randomUUID()
  const { token, hash } = await newToken()
  // Claimed before the insert, so a name that can't be had stops the creation before there is a
  // bot.
  await takeName(query, username, bot)
  const [created] = await query<{ bot: CloudBot }>(
    `insert into cloud.bots (id, owner_id, name, username, token_hash) values ($1, $2, $3, $4, $5)
    returning ${RECORD} as bot`,
    [bot, me.id, name, username, hash],
  )
  return { ...created, token }
}

const commands = (input: Input): CloudCommand[] =>
  list(input, 'commands', MOST_COMMANDS).map((entry) => {
    const command = text(entry, 'command', 32)
    // The slash is refused too: `start` passes, `/start` doesn't.
    if (!/^[^\s/]+$/.test(command)) throw invalid('Команда — одно слово без пробелов.')
    return { command, description: text(entry, 'description', 256) }
  })

async function programAddress({ params, platform }: MethodCall) {
  const url = text(params, 'url', 2_048).trim()
  if (URL.canParse(url) && platform.setting('TALVEK_LOCAL_ADDRESSES')) return url
  try {
    // what a name stands for is looked up whenever it is used
    await locate(new URL(url), async () => ['8.8.8.8'])
    return url
  } catch {
    throw invalid('Нужен адрес, который начинается с https:// и открыт для всех.')
  }
}

/** Changes one of the caller's bots, and its program hears of it. `changes` begin with the third parameter. */
async function save({ me, params, query }: MethodCall, changes: string, values: unknown[] = []) {
  // `changes` becomes part of the statement, so it must be fixed text; whatever a caller sent
  // belongs in `values`.
  const bot = id(params, 'bot_id')
  const [saved] = await query<{ bot: CloudBot }>(
    `update cloud.bots set ${changes} where id = $1 and owner_id = $2 and status <> 'deleted'
    returning ${RECORD} as bot`,
    [bot, me.id, ...values],
  )
  // An unknown bot, a deleted one and somebody else's all get the same answer.
  if (!saved) throw new Refusal(404, 'Бот не найден.')
  // Judged by the row as it is after the update: setting a webhook already counts as pushed,
  // removing it no longer does.
  noteBot(query, bot, { pushed: saved.bot.delivery_mode === 'webhook' })
  return saved
}
