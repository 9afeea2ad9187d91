import { hrefOf } from '../../../page/navigation/index.ts'

type Params = Readonly<Record<string, string | undefined>>

/** Servers and the agents' browser are looked after on screens of their own. */
export function ownScreen(type: string, projectId: string | undefined): string | undefined {
  if (type === 'ssh-server') return hrefOf('/server-terminal', { projectId, manageOnly: '1' })
  if (type === 'browser-session') return hrefOf('/projects/[projectId]/browser-sessions', { projectId })
  return undefined
}

/** Where a service of a project is connected, or changed. */
export const connectionScreen = (type: string, projectId: string | undefined, params: Params = {}) =>
  ownScreen(type, projectId) ??
  hrefOf('/projects/[projectId]/connections/[connectionType]', { projectId, connectionType: type, ...params })
