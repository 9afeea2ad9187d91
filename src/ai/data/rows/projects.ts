/*
 * Reads projects in two steps. `projectFromRow` takes the project's own fields and leaves its four
 * lists of ids empty; `withProjectRelations` then returns copies with the lists filled from four
 * tables. Until the second step an empty list says nothing about what the project holds.
 */
import type { SupabaseClient } from '@supabase/supabase-js'
import { rowsOf } from '../../../service/requests.ts'
import type { AiProject } from '../records/index.ts'
import { isText, rowOf, textOf } from './values.ts'

export function projectFromRow(value: unknown): AiProject | undefined {
  // The empty object lets a value that is no row fail the same text check as a row without an id.
  const { id, name, description, is_personal } = rowOf(value) ?? {}
  if (!isText(id) || !isText(name)) return undefined
  return {
    id,
    name,
    description: textOf(description) ?? '',
    roomIds: [],
    agentIds: [],
    connectionIds: [],
    browserSessionIds: [],
    isPersonal: is_personal === true,
  }
}

/**
 * These fields repeat the columns named in the selects below, so the two have to change together.
 */
type Related = { project_id: string; id: string }
type RelatedRoom = { project_id: string; conversation_id: string }

/** With all that belongs to each project. Fails rather than show a full project as an empty one. */
export async function withProjectRelations(
  backend: SupabaseClient,
  projects: readonly AiProject[],
): Promise<AiProject[]> {
  const ids = projects.map(({ id }) => id)
  // The four requests run side by side, and one that rejects makes the whole call reject. Archived
  // agents and revoked connections are filtered out in the queries themselves.
  const [rooms, agents, connections, sessions] = await Promise.all([
    rowsOf<RelatedRoom>(ids, (some) =>
      backend.from('ai_project_rooms').select('conversation_id,project_id').in('project_id', some),
    ),
    rowsOf<Related>(ids, (some) =>
      backend.from('ai_agents').select('id,project_id').in('project_id', some).neq('status', 'archived'),
    ),
    rowsOf<Related>(ids, (some) =>
      backend
        .from('ai_project_connections')
        .select('id,project_id')
        .in('project_id', some)
        .neq('status', 'revoked'),
    ),
    rowsOf<Related>(ids, (some) =>
      backend.from('ai_browser_sessions').select('id,project_id').in('project_id', some),
    ),
  ])
  return projects.map((project) => {
    // The rows of all projects arrive mixed, so each project picks out its own. One without rows
    // gets an empty list.
    const its = <Row extends { project_id: string }>(rows: Row[]) =>
      rows.filter(({ project_id }) => project_id === project.id)
    // The spread comes first, so the lists just read replace those the project came with.
    return {
      ...project,
      roomIds: its(rooms).map((room) => room.conversation_id),
      agentIds: its(agents).map(({ id }) => id),
      connectionIds: its(connections).map(({ id }) => id),
      browserSessionIds: its(sessions).map(({ id }) => id),
    }
  })
}
