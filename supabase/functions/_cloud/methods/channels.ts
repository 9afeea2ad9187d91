/*
 * Creates and edits channels and runs their invite links. Editing is for the owner, through
 * `ownChannel`, while links need the `members` right. Someone joining by link is either admitted
 * at once or left as a join request, depending on the link and on whether they are a member
 * already. Input is mostly read before the place is entered, so malformed requests end early.
 */
import { Refusal } from '../../_platform/function.ts'
import { admit } from '../admission.ts'
import type { ChannelInvite } from '../contract.ts'
import { flag, id, invalid, text } from '../input.ts'
import { change, type MethodCall, type MethodsOf, read } from '../method.ts'
import { takeName, title, username } from '../names.ts'
import { enter, enterAlone, need, type Place } from '../rights.ts'
import { avatar } from './files.ts'

const LONGEST_DESCRIPTION = 1_000

export const channels: MethodsOf<
  | 'channels.create'
  | 'channels.update'
  | 'channels.invites'
  | 'createChatInviteLink'
  | 'revokeChatInviteLink'
  | 'joinInvite'
> = {
  'channels.create': change(async ({ me, params, query }) => {
    const channel = crypto.randomUUID() as string
    const [name, description] = [title(params), descriptionIn(params)]
    const isPublic = flag(params, 'is_public')
    // Approval exists only for private channels: a public one is stored without it even when the
    // flag is sent as true.
    const approval = flag(params, 'creates_join_request') && !isPublic
    const unique = isPublic ? username(params, 'channel') : undefined
    // A private channel claims no name and is stored without one.
    if (unique) await takeName(query, unique, channel)
    await query(
      `insert into cloud.chats (id, kind, owner_id, name, description, is_public, approval, username)
      values ($1, 'channel', $2, $3, $4, $5, $6, $7)`,
      [channel, me.id, name, description, isPublic, approval, unique],
    )
    // The owner needs a member row as well, since roles are read from membership; without it
    // `owner_id` alone would not list the channel in their inbox.
    await query(
      `insert into cloud.members (chat_id, actor_kind, actor_id, role) values ($1, 'user', $2, 'owner')`,
      [channel, me.id],
    )
    return { id: channel }
  }),

  'channels.update': change(async (call) => {
    const { params, query } = call
    // A request with an avatar changes nothing else, even if it carries other fields.
    if (params['avatar_file_id'] !== undefined) {
      const file = await avatar(call)
      const { id } = await ownChannel(call)
      await query('update cloud.chats set avatar_file_id = $2 where id = $1', [id, file])
      return {}
    }
    const [name, description, isPublic] = [title(params), descriptionIn(params), flag(params, 'is_public')]
    const unique = isPublic ? username(params, 'channel') : undefined
    const place = await ownChannel(call)
    // Sending the present name again is fine, and a first name is claimed here; a different one is
    // refused.
    if (unique && place.username !== unique) {
      if (place.username) throw invalid('Имя для поиска нельзя изменить.')
      await takeName(query, unique, place.id)
    }
    // `coalesce` keeps a name once given. A channel called `news` that turns private sends none
    // and stays `news`, so it can become public again only under that name.
    await query(
      `update cloud.chats set name = $2, description = $3, is_public = $4, username = coalesce(username, $5)
      where id = $1`,
      [place.id, name, description, isPublic, unique],
    )
    return {}
  }),

  'channels.invites': read(async (call) => {
    const place = await enter(call)
    need(place, 'members')
    const rows = await call.query<{ invite: ChannelInvite }>(
      `select jsonb_strip_nulls(jsonb_build_object(
        'id', id, 'token', token, 'approval_required', approval_required, 'revoked_at', revoked_at)) as invite
      from cloud.invites where chat_id = $1 order by created_at desc`,
      [place.id],
    )
    return rows.map(({ invite }) => invite)
  }),

  createChatInviteLink: change(async (call) => {
    const approval = flag(call.params, 'creates_join_request')
    const place = await enterAlone(call)
    need(place, 'members')
    // where the owner wants to see everybody first, no link leads past that
    await call.query(
      `insert into cloud.invites (chat_id, approval_required, created_by)
      select id, approval or $2, $3 from cloud.chats where id = $1`,
      [place.id, approval, call.me.id],
    )
    return {}
  }),

  revokeChatInviteLink: change(async (call) => {
    const invite = id(call.params, 'invite_id')
    const place = await enterAlone(call)
    need(place, 'members')
    // Revoking twice succeeds and keeps the first moment. The chat is matched too, so rights in
    // one channel don't reach the links of another.
    const revoked = await call.query(
      'update cloud.invites set revoked_at = coalesce(revoked_at, now()) where id = $1 and chat_id = $2 returning 1',
      [invite, place.id],
    )
    if (!revoked.length) throw invalid('Приглашение не найдено.')
    return {}
  }),

  joinInvite: change(async ({ me, params, query }) => {
    // The left join tells three cases apart: `banned` is null for somebody without a member row,
    // false for a member and true for one shut out.
    const [invite] = await query<{
      id: string
      chat_id: string
      approval_required: boolean
      /** Nothing for those who were never there. */
      banned: boolean | null
    }>(
      `select i.id, i.chat_id, i.approval_required, m.banned from cloud.invites i
      left join cloud.members m on m.chat_id = i.chat_id and m.actor_kind = 'user' and m.actor_id = $2
      where i.token = $1 and i.revoked_at is null`,
      [id(params, 'token'), me.id],
    )
    if (!invite) throw new Refusal(404, 'Приглашение не найдено или отозвано.')
    const { chat_id, approval_required, banned } = invite
    if (banned) throw new Refusal(403, 'Доступ к этому каналу для вас закрыт.')
    // Only newcomers wait for approval; a member who opens such a link goes straight to `admit`.
    // Asking again while a request stands adds no second one and still answers `pending`.
    if (approval_required && banned === null) {
      await query(
        'insert into cloud.join_requests (chat_id, user_id, invite_id) values ($1, $2, $3) on conflict do nothing',
        [chat_id, me.id, invite.id],
      )
      return { status: 'pending' }
    }
    await admit(query, chat_id, me.id)
    return { chat_id, status: 'joined' }
  }),
}

const descriptionIn = (params: MethodCall['params']) =>
  text(params, 'description', LONGEST_DESCRIPTION).trim()

/**
 * Being let in is not enough here: other roles pass `enterAlone` and are stopped by this check.
 */
async function ownChannel(call: MethodCall): Promise<Place> {
  const place = await enterAlone(call)
  if (place.role !== 'owner') throw new Refusal(403, 'Это может только владелец канала.')
  return place
}
