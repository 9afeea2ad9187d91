import type { Query } from '../_platform/platform.ts'

/** Lets somebody into a channel, unless they are there, or banned: then nothing changes. */
export const admit = (query: Query, chat: string, user: string) =>
  query(
    `with asked as (
      update cloud.join_requests set state = 'approved' where chat_id = $1 and user_id = $2 and state = 'open')
    insert into cloud.members (chat_id, actor_kind, actor_id, seen)
    select id, 'user', $2, sent from cloud.chats where id = $1 on conflict do nothing`,
    [chat, user],
  )
