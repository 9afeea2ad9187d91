/*
 * Joins the project factories into one flat object over a shared foundation. Names must stay
 * distinct, as a later spread replaces an earlier one.
 */
import type { AiDataFoundation } from '../foundation/index.ts'
import { createBrowserForms } from './browserForms.ts'
import { createBrowserSessions } from './browserSessions.ts'
import { createConnections } from './connections.ts'
import { createProjects } from './projects.ts'
import { createProposed } from './proposed.ts'
import { createServers } from './servers.ts'

/**
 * Derived from the factory, so a method added to any part shows up here by itself.
 */
export type ProjectData = ReturnType<typeof createProjectData>

export const createProjectData = (foundation: AiDataFoundation) => ({
  ...createProjects(foundation),
  ...createConnections(foundation),
  ...createBrowserForms(foundation),
  ...createBrowserSessions(foundation),
  ...createServers(foundation),
  ...createProposed(foundation),
})
