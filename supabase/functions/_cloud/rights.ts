import { Refusal } from '../_platform/function.ts'
import type { ChannelPermission } from './contract.ts'
import { id } from './input.ts'
import type { MethodCall } from './method.ts'

/** A chat or channel as one person or bot stands in it. */
export type Place = {
  id: string
  kind: 'bot' | 'channel'
  status: 'active' | 'deleted'
  name: string
  username: string | null
  description: string
  avatar_file_id: string | null
  bot_id: string | null
  bot_status: 'active' | 'paused' | 'deleted' | null
  activity: string | null
  is_public: boolean
  member_count: number
  /** Missing for those who only read a public channel. */
  role: 'owner' | 'admin' | 'subscriber' | null
  permissions: ChannelPermission[]
  blocked: boolean
  banned: boolean
}

/** Where a call leads, and what its caller may do there. For whom it is none of their business, it isn't there. */
export async function enter({ me, params, query }: MethodCall): Promise<Place> {
  const [place] = await query<Place & { readable: boolean }>(
    `select c.id, c.kind, c.status, coalesce(b.name, c.name) as name, coalesce(b.username, c.username) as username,
      coalesce(b.description, c.description) as description,
      coalesce(b.avatar_file_id, c.avatar_file_id) as avatar_file_id, c.bot_id, b.status as bot_status,
      case when c.activity_until > now() then c.activity end as activity, c.is_public, c.member_count, m.role,
      case m.role when 'owner' then array['publish', 'edit', 'delete', 'members', 'admins']
        else coalesce(m.permissions, '{}') end as permissions,
      coalesce(m.blocked, false) as blocked, coalesce(m.banned, false) as banned,
      cloud.may_read(c, $2, $3) as readable
    from cloud.chats c left join cloud.bots b on b.id = c.bot_id
    left join cloud.members m on m.chat_id = c.id
      and m.actor_kind = case c.kind when 'bot' then 'user' else $2 end
      and m.actor_id = case c.kind when 'bot' then c.user_id else $3 end
    where c.id = $1`,
    [id(params, 'chat_id'), me.kind, me.id],
  )
  if (place?.banned) throw new Refusal(403, 'Доступ к этому каналу для вас закрыт.')
  if (!place?.readable) throw new Refusal(404, 'Чат не найден.')
  return place
}

/** For changes that others may contradict: they come one after another, so that nobody writes while being banned. */
export async function enterAlone(call: MethodCall): Promise<Place> {
  await call.query('select from cloud.chats where id = $1 for no key update', [id(call.params, 'chat_id')])
  return enter(call)
}

/** Only a channel has rights to give. */
export function need({ kind, permissions }: Place, permission: ChannelPermission) {
  if (kind !== 'channel' || !permissions.includes(permission))
    throw new Refusal(403, 'У вас нет прав на это действие.')
}

/** Blocking holds in both directions. */
export function needVoice(place: Place, { kind }: MethodCall['me']) {
  if (place.status === 'deleted') throw new Refusal(403, 'Этот чат удалён.')
  if (place.kind === 'channel') return need(place, 'publish')
  if (place.blocked)
    throw new Refusal(403, kind === 'bot' ? 'Пользователь заблокировал бота.' : 'Бот заблокирован.')
  if (place.bot_status !== 'active') throw new Refusal(403, 'Бот приостановлен или удалён.')
}
