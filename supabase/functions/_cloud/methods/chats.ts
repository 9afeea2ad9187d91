/*
 * Covers what a user does with chats as a whole: listing and opening them, starting a bot,
 * subscribing, leaving, reading, muting and blocking. Most handlers first get the place through
 * `enter` or `enterAlone`, then change the caller's own member row. Starting a bot creates the
 * chat itself, and that and blocking are also passed on to the bot through `tell`.
 */
import { Refusal } from '../../_platform/function.ts'
import type { CloudInboxChat } from '../contract.ts'
import { flag, id, invalid } from '../input.ts'
import { change, type MethodCall, type MethodsOf, read } from '../method.ts'
import { admit } from '../admission.ts'
import { enter, enterAlone } from '../rights.ts'
import { tell } from '../updates.ts'

export const chats: MethodsOf<
  'inbox' | 'getChat' | 'start' | 'read' | 'subscribe' | 'leaveChat' | 'mute' | 'block'
> = {
  inbox: read(async ({ me, query }) => {
    const rows = await query<{ chat: CloudInboxChat }>(INBOX, [me.id])
    return rows.map(({ chat }) => chat)
  }),

  getChat: read(async (call) => {
    const place = await enter(call)
    const { kind, name, username, description, status, activity, avatar_file_id, permissions } = place
    // Empty values are left out, so a chat with an empty description has no `description` key. The
    // rest depends on the kind: bots get their block state, other chats their rights and counts,
    // where a null role means not subscribed.
    return {
      kind,
      name,
      status,
      ...(username && { username }),
      ...(description && { description }),
      ...(activity && { activity }),
      ...(avatar_file_id && { avatar_file_id }),
      ...(kind === 'bot'
        ? { blocked: place.blocked, bot_status: place.bot_status! }
        : {
            is_owner: place.role === 'owner',
            is_public: place.is_public,
            permissions,
            member_count: place.member_count,
            subscribed: place.role !== null,
          }),
    }
  }),

  /** A bot may write to somebody only after this. */
  start: change(async ({ me, params, query }) => {
    const bot = id(params, 'bot_id')
    const [known] = await query(`select from cloud.bots where id = $1 and status <> 'deleted'`, [bot])
    if (!known) throw new Refusal(404, 'Бот не найден.')
    // A user has one chat with each bot. On a conflict the insert returns no row, so `begun` is
    // set only for the call that really created the chat.
    const [begun] = await query<{ id: string }>(
      `insert into cloud.chats (kind, bot_id, user_id) values ('bot', $1, $2)
      on conflict (bot_id, user_id) do nothing returning id`,
      [bot, me.id],
    )
    // Member row and `started` update belong to the first start alone; repeating it adds neither.
    if (begun) {
      await query(`insert into cloud.members (chat_id, actor_kind, actor_id) values ($1, 'user', $2)`, [
        begun.id,
        me.id,
      ])
      await tell(query, bot, { type: 'started', chat_id: begun.id, from: me.id })
      return begun
    }
    // Reached when the chat was there before, so its id is looked up and the caller gets the same
    // answer as the first time.
    const [chat] = await query<{ id: string }>(
      'select id from cloud.chats where bot_id = $1 and user_id = $2',
      [bot, me.id],
    )
    return chat
  }),

  read: change(async (call) => {
    const place = await enter(call)
    await call.query('select cloud.mark_read($1, $2)', [place.id, call.me.id])
    return {}
  }),

  subscribe: change(async (call) => {
    const place = await enterAlone(call)
    if (place.kind !== 'channel') throw invalid('Подписаться можно только на канал.')
    await admit(call.query, place.id, call.me.id)
    return {}
  }),

  leaveChat: change(async (call) => {
    const place = await enterAlone(call)
    if (place.kind !== 'channel') throw invalid('Отписаться можно только от канала.')
    // Without this the delete below would leave a channel whose owner has no member row, and with
    // it no `owner` role.
    if (place.role === 'owner') throw invalid('Владелец не может отписаться от своего канала.')
    await call.query(
      `delete from cloud.members where chat_id = $1 and actor_kind = 'user' and actor_id = $2`,
      [place.id, call.me.id],
    )
    return {}
  }),

  mute: change((call) => note(call, 'muted')),

  block: change(async (call) => {
    const blocked = flag(call.params, 'blocked')
    const place = await enterAlone(call)
    if (!place.bot_id) throw invalid('Заблокировать можно только бота.')
    // The bot hears only of real changes: blocking twice sends one update. A different value goes
    // on to `note`, which reads the same flag again and saves it.
    if (place.blocked === blocked) return {}
    await note(call, 'blocked')
    await tell(call.query, place.bot_id, { type: 'blocked', chat_id: place.id, from: call.me.id, blocked })
    return {}
  }),
}

/**
 * `what` is both the parameter's name and the column's, and it is put into the statement as text.
 * Keep it to these fixed names; the value itself travels as $3.
 */
async function note(call: MethodCall, what: 'muted' | 'blocked') {
  const value = flag(call.params, what)
  const place = await enter(call)
  await call.query(
    `update cloud.members set ${what} = $3 where chat_id = $1 and actor_kind = 'user' and actor_id = $2`,
    [place.id, call.me.id, value],
  )
  return {}
}

/** What is unread is counted when asked: counters would cost a row for each subscriber. */
const INBOX = `
  select jsonb_strip_nulls(jsonb_build_object(
    'id', c.id, 'kind', c.kind, 'name', coalesce(b.name, c.name), 'username', coalesce(b.username, c.username),
    'unread', cloud.unread(c, m),
    'preview', coalesce(newest.preview, ''), 'updated_at', c.updated_at)) as chat
  from cloud.members m join cloud.chats c on c.id = m.chat_id left join cloud.bots b on b.id = c.bot_id
  left join lateral (
    select case when text <> '' then regexp_replace(left(text, 200), '\\s+', ' ', 'g') else
      case media -> 0 ->> 'type' when 'photo' then 'Изображение' when 'video' then 'Видео' when 'document' then 'Файл'
        else 'Аудио' end end as preview
    from cloud.messages where chat_id = c.id order by created_at desc limit 1) newest on true
  where m.actor_kind = 'user' and m.actor_id = $1 and not m.banned
  order by c.updated_at desc`
