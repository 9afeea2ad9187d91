import type { AiDataFoundation } from '../foundation/index.ts'
import { createBrowserSessions } from './browserSessions.ts'
import { createConnections } from './connections.ts'
import { createProjects } from './projects.ts'
import { createServers } from './servers.ts'

export type ProjectData = ReturnType<typeof createProjectData>

export const createProjectData = (foundation: AiDataFoundation) => ({
  ...createProjects(foundation),
  ...createConnections(foundation),
  ...createBrowserSessions(foundation),
  ...createServers(foundation),
})
