import type { Platform } from '../../_platform/platform.ts'
import type { Remember } from '../tools/words.ts'
import { personOf, type Task } from './task.ts'

/** Keeps what an agent wants to remember, unless its person has already made it forget the same. */
export async function remember({ query }: Pick<Platform, 'query'>, task: Task, { kind, text }: Remember) {
  await query(
    `insert into public.ai_agent_memory_scopes (conversation_id, owner_id, safe_memory, digest)
    select $1, $2, jsonb_build_object('kind', $3::text, 'text', $4::text), md5(lower($4)) where not exists (
      select from public.ai_agent_memory_scopes
      where conversation_id = $1 and owner_id = $2 and digest = md5(lower($4)))`,
    [task.conversation_id, personOf(task), kind, text.trim()],
  )
}
