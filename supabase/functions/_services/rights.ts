import { countAttempt } from '../_platform/attempts.ts'
import { Refusal } from '../_platform/function.ts'
import type { Platform } from '../_platform/platform.ts'

type Asking = Pick<Platform, 'query'>

async function roleIn({ query }: Asking, person: string, project: string) {
  const [member] = await query<{ role: 'owner' | 'admin' | 'member' }>(
    'select role from public.ai_project_members where project_id = $1 and profile_id = $2',
    [project, person],
  )
  return member?.role
}

export const isInProject = async (platform: Asking, person: string, project: string) =>
  !!(await roleIn(platform, person, project))

/** Whoever does connects and changes its services. */
export const managesProject = async (platform: Asking, person: string, project: string) =>
  ['owner', 'admin'].includes((await roleIn(platform, person, project)) ?? '')

/**
 * What an agent has proposed in a room is carried out by its people, as far as agents may do it there at all: with the
 * services that were given to the room, and within its level.
 */
export async function requireInRoom(
  { query }: Asking,
  person: string,
  { room, tool, connection = null }: { room: string; tool: string; connection?: string | null },
) {
  const [right] = await query<{ word: string }>(
    `select private.tool_right(r.conversation_id, 'ruvo-brain', $3, $4) as word
    from public.ai_rooms r join public.conversation_members m using (conversation_id)
    where r.conversation_id = $1 and m.user_id = $2 and m.left_at is null`,
    [room, person, tool, connection],
  )
  if (!right) throw new Refusal(403, 'Вас нет в этой комнате.')
  if (right.word === 'refused') throw new Refusal(403, 'Этой комнате такое действие не разрешено.')
}

/** What an agent has proposed, by its task: a run's belongs to the whole room, any other to one person. */
export async function proposalOf({ query }: Asking, person: string, task: unknown) {
  if (typeof task !== 'string') return undefined
  const runs = await query('select from private.ai_tasks where id::text = $1 and run_id is not null', [task])
  return runs.length ? task : `${task} ${person}`
}

/** Nobody tries doors and passwords of strangers' servers through this one. */
export const countTrial = (platform: Pick<Platform, 'transaction'>, person: string) =>
  countAttempt(
    platform,
    { [`services ${person}`]: 60 },
    { refusal: 'Слишком много проверок подряд. Повторите через несколько минут.' },
  )
