/*
 * Lists, connects, signs in to and disconnects the services of a project. The list comes from the
 * database and is filled up with catalog entries that can still be connected, while changes go
 * through service functions. Most of those share one helper that insists on a backend and supplies
 * a message when an error has none; signing in calls its own function directly. Replies are
 * checked before they are handed on.
 */
import type { SignInOutcome } from '../../../../supabase/functions/_brain/rules/signIn.ts'
import { answer } from '../../../service/requests.ts'
import { CONNECTION_CATALOG } from '../catalogue/index.ts'
import type { AiDataFoundation } from '../foundation/index.ts'
import type { ProjectConnection } from '../records/index.ts'
import { isText, projectConnectionFromRow, rowOf, textOf } from '../rows/index.ts'

/** Of these, one is enough. */
const SINGLE = ['ssh-server', 'browser-session']

type Named = { projectId: string; connectionId: string }

/** Services of a project. Their secrets go to the service once; only what is no secret comes back. */
export function createConnections({ backend, askFunction }: AiDataFoundation) {
  // An error with a message passes unchanged, so the service's codes survive. `otherwise` is used
  // only for a thrown value that is no Error or says nothing.
  async function manage(action: string, body: object, otherwise: string) {
    if (!backend) throw new Error('Supabase is not configured')
    return askFunction('ai-connection-manage', {
      action,
      ...body,
    }).catch((error: unknown) => {
      throw error instanceof Error && error.message ? error : new Error(otherwise)
    })
  }

  return {
    /** What is connected, then what could be. */
    async listProjectConnections(projectId: string): Promise<ProjectConnection[]> {
      const rows = backend
        ? await answer<unknown[]>(
            backend
              .from('ai_project_connections')
              .select('id,project_id,connection_type,display_name,status')
              .eq('project_id', projectId)
              .neq('status', 'revoked'),
          )
        : []
      const connected = rows.flatMap((row) => projectConnectionFromRow(row) ?? [])
      // A type in `SINGLE` is no longer offered once the project has one; other types stay on
      // offer beside their existing connections.
      const possible = CONNECTION_CATALOG.filter(
        ({ type }) => !SINGLE.includes(type) || !connected.some((connection) => connection.type === type),
      )
      // An entry that is merely possible gets a made-up id, such as 'p1-ssh-server-available' for
      // project 'p1'. It comes after the spread, so it replaces an id the entry may carry, and it
      // names no stored connection.
      return [
        ...connected,
        ...possible.map((entry) => ({ ...entry, id: `${projectId}-${entry.type}-available`, projectId })),
      ]
    },

    async getProjectConnectionDetails(
      projectId: string,
      connectionId: string,
    ): Promise<Record<string, string>> {
      const named: Named = { projectId, connectionId }
      const { credentials } = await manage('details', named, 'Connection details failed')
      // Keeps texts and numbers, the latter as text, and leaves out other values: a port of 22 and
      // a null note give just { port: '22' }.
      const texts = Object.entries(rowOf(credentials) ?? {}).flatMap(([name, value]) => {
        const text = textOf(value) ?? (typeof value === 'number' ? String(value) : undefined)
        return text === undefined ? [] : [[name, text] as const]
      })
      return Object.fromEntries(texts)
    },

    /** Fails with the service's own codes, for which the screen has sentences. */
    async connectProjectService(wanted: {
      projectId: string
      connectionType: string
      credentials: Record<string, string>
      connectionName: string
      connectionId?: string
      roomId?: string
    }): Promise<ProjectConnection> {
      const failed = 'Connection validation failed'
      const { connection } = await manage('connect', wanted, failed)
      // A reply that cannot be read as a connection fails with the same words as a call that
      // failed without a message.
      const made = projectConnectionFromRow(connection)
      if (!made) throw new Error(failed)
      return made
    },

    /** For services that are connected by signing in there. Gives the page to do it on. */
    async startConnectionSignIn(wanted: {
      projectId: string
      connectionType: string
      connectionName: string
      roomId?: string
      resourceHint: { repository?: string; projectRef?: string }
    }): Promise<string> {
      const { authorizationUrl } = await askFunction('ai-connection-oauth', { action: 'start', ...wanted })
      // A missing address is reported as a code, like the service's own refusals, so the caller
      // can treat them alike.
      if (!isText(authorizationUrl)) throw new Error('OAUTH_NOT_CONFIGURED')
      return authorizationUrl
    },

    /** What came of it. The page's address holds the `state`. */
    readConnectionSignIn: (state: string) =>
      askFunction('ai-connection-oauth', { action: 'status', state }) as Promise<SignInOutcome>,

    async disconnectProjectService(projectId: string, connectionId: string): Promise<void> {
      // Returns before `manage`, which would throw without a backend; here there is nothing stored
      // to disconnect.
      if (!backend) return
      const failed = 'Could not disconnect service'
      const { ok } = await manage('disconnect', { projectId, connectionId }, failed)
      // The call may succeed and still not confirm: anything but true is a failure.
      if (ok !== true) throw new Error(failed)
    },
  }
}
