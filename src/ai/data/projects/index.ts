import type { AiDataFoundation } from '../foundation/index.ts'
import { createBrowserSessions } from './browserSessions.ts'
import { createConnections } from './connections.ts'
import { createProjects } from './projects.ts'

export type ProjectData = ReturnType<typeof createProjectData>

export const createProjectData = (foundation: AiDataFoundation) => ({
  ...createProjects(foundation),
  ...createConnections(foundation),
  ...createBrowserSessions(foundation),
})
