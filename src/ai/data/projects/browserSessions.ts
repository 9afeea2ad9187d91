/*
 * Lists a project's browser sessions straight from the database, while creating, opening and
 * closing them goes through the 'browser-action' function. Creating and opening share one path,
 * since both must end in a link to the live view. Without a backend the list is empty.
 */
import { answer } from '../../../service/requests.ts'
import type { AiDataFoundation } from '../foundation/index.ts'
import type { BrowserSession } from '../records/index.ts'
import { isText } from '../rows/index.ts'

/**
 * Mirrors the columns selected in `listBrowserSessions`; the rows are not checked at run time, so
 * the two must change together.
 */
type SessionRow = {
  id: string
  project_id: string
  name: string
  site_origin: string
  status: BrowserSession['status']
  last_active_at: string
}

/** Browsers that the service keeps for a project, signed in by a person and used by agents. */
export function createBrowserSessions({ backend, askFunction }: AiDataFoundation) {
  // A reply without a link is an error, because the link is all that the caller gets from it.
  async function show(action: string, body: object): Promise<{ liveViewUrl: string }> {
    const { liveViewUrl } = await askFunction('browser-action', { action, ...body })
    if (!isText(liveViewUrl)) throw new Error('Protected browser did not return a session link')
    return { liveViewUrl }
  }

  return {
    async listBrowserSessions(projectId: string): Promise<BrowserSession[]> {
      if (!backend) return []
      const rows = await answer<SessionRow[]>(
        backend
          .from('ai_browser_sessions')
          .select('id,project_id,name,site_origin,status,last_active_at')
          .eq('project_id', projectId)
          .order('last_active_at', { ascending: false }),
      )
      // No assignment is read here, so `assignedAgentIds` starts out empty for each session.
      return rows.map(({ id, name, status, ...row }) => ({
        id,
        projectId: row.project_id,
        name,
        site: row.site_origin,
        status,
        lastActiveAt: row.last_active_at,
        assignedAgentIds: [],
      }))
    },

    createBrowserSession: (projectId: string, name: string, siteUrl: string) =>
      show('session_create', { projectId, name, siteUrl }),

    openBrowserSession: (projectId: string, sessionId: string) =>
      show('session_open', { projectId, sessionId }),

    async closeBrowserSession(projectId: string, sessionId: string): Promise<void> {
      const { ok } = await askFunction('browser-action', {
        action: 'session_close',
        projectId,
        sessionId,
      })
      // Only an explicit true counts as closed; a reply without `ok` throws.
      if (ok !== true) throw new Error('Browser session was not closed')
    },
  }
}
