/*
 * Manages who belongs to a channel and with which rights: the member list, administrators, join
 * requests and bans. Each method enters the channel, through enter for reads and enterAlone for
 * changes, and has need check the caller's right before it lists or changes anything. Role,
 * permissions and ban sit together in an actor's cloud.members row, so a ban is a kept row and not
 * a removal. A join request leaves the open state in settle, and an approval then goes on to
 * admit.
 */
import { Refusal } from '../../_platform/function.ts'
import { admit } from '../admission.ts'
import type { ChannelCandidate, ChannelJoinRequest, ChannelMember, ChannelPermission } from '../contract.ts'
import { id, type Input, invalid, oneOf, text } from '../input.ts'
import { change, type MethodCall, type MethodsOf, read } from '../method.ts'
import { enter, enterAlone, need, type Place } from '../rights.ts'

const kinds = ['user', 'bot'] as const
/**
 * Its length also caps the list that permissionsIn accepts.
 */
const rights = ['publish', 'edit', 'delete', 'members', 'admins'] as const

export const members: MethodsOf<
  | 'channels.members'
  | 'channels.candidates'
  | 'channels.setAdministrator'
  | 'getChatJoinRequests'
  | 'approveChatJoinRequest'
  | 'declineChatJoinRequest'
  | 'banChatMember'
  | 'unbanChatMember'
> = {
  'channels.members': read(async (call) => {
    const place = await enter(call)
    need(place, 'members')
    // The inner select sorts and cuts to 1000 before names are joined, and the order is repeated
    // outside because a join does not keep it. array_position gives 1 for the owner, 2 for an
    // admin and null for the rest, and nulls sort last. A member without a profile or bot row
    // comes back without a name.
    const rows = await call.query<{ member: ChannelMember }>(
      `select jsonb_strip_nulls(jsonb_build_object('actor_id', m.actor_id, 'actor_kind', m.actor_kind,
        'name', coalesce(p.display_name, b.name), 'role', m.role)) as member
      from (select * from cloud.members where chat_id = $1 and not banned
        order by array_position(array['owner', 'admin'], role), joined_at desc limit 1000) m
      left join public.profiles p on m.actor_kind = 'user' and p.id = m.actor_id
      left join cloud.bots b on m.actor_kind = 'bot' and b.id = m.actor_id
      order by array_position(array['owner', 'admin'], m.role), m.joined_at desc`,
      [place.id],
    )
    return rows.map(({ member }) => member)
  }),

  /** Found as people are found everywhere, or this would list everybody. */
  'channels.candidates': read(async (call) => {
    const asked = text(call.params, 'query', 200).trim()
    // Checked before the length, so that even a one-letter query is refused to those without the
    // right.
    need(await enter(call), 'admins')
    if (asked.length < 2) return []
    return call.query<ChannelCandidate>(
      `(select id, 'user' as kind, display_name as name, handle as username from private.find_profiles($1, $2))
      union all (select id, 'bot', name, username from cloud.bots where status = 'active'
        and to_tsvector('simple', cloud.words(name || ' ' || username)) @@ cloud.beginnings($2) limit 30)`,
      [call.me.id, asked],
    )
  }),

  'channels.setAdministrator': change(async (call) => {
    const actor = { kind: oneOf(call.params, 'actor_kind', kinds), id: id(call.params, 'actor_id') }
    const permissions = permissionsIn(call.params)
    const place = await enterAlone(call)
    need(place, 'admins')
    // Somebody with admins and publish who asks for publish and delete is refused. An empty list
    // passes, which is how rights are taken away.
    if (!permissions.every((right) => place.permissions.includes(right)))
      throw new Refusal(403, 'Передать можно только те права, которые есть у вас.')
    const before = await memberOf(call, place, actor)
    if (before?.role === 'owner') throw invalid('Права владельца не меняются.')
    // The upsert below leaves banned as it is, so without this stop the result would be an
    // administrator who is still banned.
    if (before?.banned) throw invalid('Сначала разрешите этому участнику вступление.')
    const member = [place.id, actor.kind, actor.id]
    // The list decides the outcome: with at least one right the actor becomes an admin, with none
    // a bot loses its row and a person becomes a subscriber.
    if (permissions.length) {
      const known =
        actor.kind === 'user'
          ? 'select from public.profiles where id = $1'
          : `select from cloud.bots where id = $1 and status <> 'deleted'`
      // The select list is empty, so the number of rows is the answer.
      if (!(await call.query(known, [actor.id])).length) throw invalid('Пользователь или бот не найден.')
      if (actor.kind === 'user') await admit(call.query, place.id, actor.id)
      // Rights are replaced, not added: an admin with publish and edit who is given edit alone
      // keeps just edit.
      await call.query(
        `insert into cloud.members (chat_id, actor_kind, actor_id, role, permissions) values ($1, $2, $3, 'admin', $4)
        on conflict (chat_id, actor_kind, actor_id) do update set role = 'admin', permissions = excluded.permissions`,
        [...member, permissions],
      )
    } else if (actor.kind === 'bot') {
      // it has nothing to do here without rights
      await call.query(`delete from cloud.members where ${ONE}`, member)
    } else {
      // Where the person has no row this changes nothing and still succeeds.
      await call.query(
        `update cloud.members set role = 'subscriber', permissions = '{}' where ${ONE}`,
        member,
      )
    }
    return {}
  }),

  getChatJoinRequests: read(async (call) => {
    const place = await enter(call)
    need(place, 'members')
    // The longest waiting come first.
    return call.query<ChannelJoinRequest>(
      `select id, user_id from cloud.join_requests where chat_id = $1 and state = 'open' order by created_at limit 1000`,
      [place.id],
    )
  }),

  approveChatJoinRequest: change(async (call) => {
    // Settling comes first, so a request that was already decided stops here and admits nobody.
    // Both ids come from the settled row, not from the caller.
    const { chat_id, user_id } = await settle(call, 'approved')
    await admit(call.query, chat_id, user_id)
    return {}
  }),
  declineChatJoinRequest: change(async (call) => {
    await settle(call, 'declined')
    return {}
  }),

  banChatMember: change(async (call) => {
    const actor = { kind: oneOf(call.params, 'actor_kind', kinds), id: id(call.params, 'user_id') }
    const place = await enterAlone(call)
    need(place, 'members')
    if (actor.id === call.me.id) throw invalid('Себя удалить нельзя.')
    const member = await memberOf(call, place, actor)
    if (!member) throw invalid('Участник не найден.')
    if (member.role === 'owner') throw invalid('Владельца удалить нельзя.')
    // The row stays as the record of the ban: channels.members leaves it out and setAdministrator
    // refuses it. Role and rights are reset along with it.
    await call.query(
      `update cloud.members set banned = true, role = 'subscriber', permissions = '{}' where ${ONE}`,
      [place.id, actor.kind, actor.id],
    )
    return {}
  }),

  /** Lifts the ban and subscribes nobody. */
  unbanChatMember: change(async (call) => {
    const actor = { kind: oneOf(call.params, 'actor_kind', kinds), id: id(call.params, 'user_id') }
    const place = await enterAlone(call)
    need(place, 'admins')
    // The banned condition keeps this from removing a current member; for somebody who is not
    // banned it does nothing.
    await call.query(`delete from cloud.members where ${ONE} and banned`, [place.id, actor.kind, actor.id])
    return {}
  }),
}

/**
 * Fixes the first three parameters as chat, kind and id, in that order; queries that use it must
 * number their own from $4.
 */
const ONE = 'chat_id = $1 and actor_kind = $2 and actor_id = $3'

/**
 * Gives undefined for somebody without a row, and a row for somebody banned, so callers have to
 * look at both.
 */
async function memberOf({ query }: MethodCall, place: Place, actor: MethodCall['me']) {
  const [member] = await query<{ role: ChannelMember['role']; banned: boolean }>(
    `select role, banned from cloud.members where ${ONE}`,
    [place.id, actor.kind, actor.id],
  )
  return member
}

async function settle(call: MethodCall, state: 'approved' | 'declined') {
  const request = id(call.params, 'request_id')
  const place = await enterAlone(call)
  need(place, 'members')
  // Test and change are one statement, so of two simultaneous decisions one gets the row and the
  // other is refused. The chat_id condition ties the request to the channel whose right was just
  // checked; without it, rights in one channel would settle requests of another.
  const [settled] = await call.query<{ chat_id: string; user_id: string }>(
    `update cloud.join_requests set state = $3 where id = $1 and chat_id = $2 and state = 'open'
    returning chat_id, user_id`,
    [request, place.id, state],
  )
  if (!settled) throw invalid('Эта заявка уже рассмотрена.')
  return settled
}

function permissionsIn(params: Input): ChannelPermission[] {
  const asked = params['permissions']
  // The cap counts repeats: six entries are refused even if they are all the same.
  if (!Array.isArray(asked) || asked.length > rights.length) throw invalid()
  // oneOf reads a named field, hence the wrapping. Repeats collapse, so edit given twice is stored
  // once.
  return [...new Set(asked.map((right: unknown) => oneOf({ right }, 'right', rights)))]
}
