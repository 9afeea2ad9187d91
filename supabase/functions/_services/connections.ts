import { Refusal } from '../_platform/function.ts'
import type { Platform } from '../_platform/platform.ts'
import { type CONNECTION_TYPES, SHARED_CONNECTION_TYPES } from '../_brain/rules/connections.ts'

/** Told to whoever sees the connection. */
export type Settings = Record<string, string>

/** A service belongs to a project, or to a person alone. */
export type Place = { project: string } | { owner: string }

export type ConnectionType = (typeof CONNECTION_TYPES)[number]

export type ConnectionRow = {
  id: string
  project_id: string | null
  connection_type: ConnectionType
  display_name: string
  status: 'pending' | 'connected' | 'expired' | 'revoked'
}

type Kept = ConnectionRow & { owner_id: string | null; settings: Settings }

/** What somebody may type differently, or the service finds out anew, when the same service is connected again. */
const RENEWED = ['authType', 'workingDirectory', 'databaseLabel']

const columns = 'id, project_id, connection_type, display_name, status'
const at = (place: Place) =>
  'project' in place ? (['project_id', place.project] as const) : (['owner_id', place.owner] as const)

/** The services that people have connected, and what opens them. */
export const createConnections = ({
  query,
  transaction,
  vault,
}: Pick<Platform, 'query' | 'transaction' | 'vault'>) => ({
  list(place: Place, type: ConnectionType) {
    const [column, id] = at(place)
    return query<Kept>(
      `select ${columns}, owner_id, settings from public.ai_project_connections
      where ${column} = $1 and connection_type = $2 and status <> 'revoked' order by created_at`,
      [id, type],
    )
  },

  /** Nothing for one that was disconnected. */
  async find(id: string): Promise<Kept | undefined> {
    const [found] = await query<Kept>(
      `select ${columns}, owner_id, settings from public.ai_project_connections where id = $1 and status <> 'revoked'`,
      [id],
    )
    return found
  },

  /** What opens it: for the service itself alone. */
  async secretsOf<Secrets>(id: string): Promise<Secrets> {
    const [kept] = await query<{ sealed: string }>(
      'select sealed from private.ai_secrets where connection_id = $1',
      [id],
    )
    // gone, or sealed with a key that the service no longer has
    const secrets = kept && (await vault.open(kept.sealed).catch(() => undefined))
    if (!secrets) throw new Refusal(409, 'Этот сервис нужно подключить заново.')
    return JSON.parse(secrets) as Secrets
  },

  /**
   * With `id`, in place of what was there; so too when `person` connected the same just now, and the answer may have been
   * lost. Nothing when it is gone, or of another kind; a taken name fails as `23505`.
   */
  async save(
    place: Place,
    {
      id,
      person,
      type,
      name,
      settings,
      secrets,
    }: {
      id?: string
      person: string
      type: ConnectionType
      name: string
      settings: Settings
      secrets: object
    },
  ): Promise<ConnectionRow | undefined> {
    const [column, owner] = at(place)
    const sealed = await vault.seal(JSON.stringify(secrets))
    return transaction(async (query) => {
      if (!id) {
        const [same] = await query<{ id: string }>(
          `select id from public.ai_project_connections
          where ${column} = $1 and connection_type = $2 and display_name = $3 and status <> 'revoked'
            and connected_by = $4 and created_at > now() - interval '10 minutes'
            and settings - $6::text[] = $5::jsonb - $6::text[]`,
          [owner, type, name, person, JSON.stringify(settings), RENEWED],
        )
        id = same?.id
      }
      const [row] = id
        ? await query<ConnectionRow>(
            `update public.ai_project_connections set display_name = $4, settings = $5, status = 'connected'
            where id = $1 and ${column} = $2 and connection_type = $3 and status <> 'revoked' returning ${columns}`,
            [id, owner, type, name, JSON.stringify(settings)],
          )
        : await query<ConnectionRow>(
            `insert into public.ai_project_connections (${column}, connection_type, display_name, settings, connected_by, status)
            values ($1, $2, $3, $4, $5, 'connected') returning ${columns}`,
            [owner, type, name, JSON.stringify(settings), person],
          )
      if (row) {
        await query(
          `insert into private.ai_secrets values ($1, $2)
          on conflict (connection_id) do update set sealed = excluded.sealed`,
          [row.id, sealed],
        )
      }
      return row
    })
  },

  note: (id: string, settings: Settings) =>
    query('update public.ai_project_connections set settings = settings || $2 where id = $1', [
      id,
      JSON.stringify(settings),
    ]),

  /** It no longer lets us in: people see that, and connect it anew. */
  expire: (id: string) =>
    query(
      `update public.ai_project_connections set status = 'expired' where id = $1 and status = 'connected'`,
      [id],
    ),

  reseal: async (id: string, secrets: object) =>
    query('update private.ai_secrets set sealed = $2 where connection_id = $1', [
      id,
      await vault.seal(JSON.stringify(secrets)),
    ]),

  /**
   * To the room from which somebody connects it, and to those of its project whose plan needs it; servers and databases
   * go to all of them. Only as far as this person may give a room services.
   */
  giveToRooms: (id: string, person: string, from?: string) =>
    query(
      `insert into public.ai_room_connection_grants (conversation_id, connection_id, permission_mode, granted_by)
      select m.conversation_id, c.id, case private.room_autonomy(m.conversation_id)
        when 'advice' then 'read_only' when 'autonomous' then 'auto' else 'approval' end, m.user_id
      from public.conversation_members m join public.ai_project_rooms r using (conversation_id)
      join public.ai_project_connections c using (project_id)
      where c.id = $1 and m.user_id = $2 and m.left_at is null and (m.role in ('owner', 'admin') or m.can_manage_ai_project)
        and (m.conversation_id = $3 or c.connection_type = any ($4) or exists (
          select from public.ai_room_workflows w join public.ai_room_workflow_steps s on s.workflow_id = w.id
          where w.conversation_id = m.conversation_id and w.status = 'active' and c.connection_type = any (s.connection_types)))
      on conflict do nothing`,
      [id, person, from ?? null, SHARED_CONNECTION_TYPES],
    ),

  /** The row stays for what rooms have done with it; what opens the service goes. */
  disconnect: (id: string) =>
    transaction(async (query) => {
      await query(
        `update public.ai_project_connections set status = 'revoked', settings = '{}' where id = $1`,
        [id],
      )
      await query('delete from private.ai_secrets where connection_id = $1', [id])
      await query('delete from public.ai_room_connection_grants where connection_id = $1', [id])
    }),
})

export const isNameTaken = (error: unknown) => (error as { code?: string }).code === '23505'
