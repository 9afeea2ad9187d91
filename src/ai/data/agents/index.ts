/*
 * Joins the methods for templates, instances and drafts into one object and adds an agent's
 * status, which is kept in the workspace. The parts are made in order: instances need the template
 * methods, drafts those of models and instances.
 */
import type { AiDataFoundation } from '../foundation/index.ts'
import type { createModels } from '../models/index.ts'
import { createDrafts } from './drafts.ts'
import { createInstances } from './instances.ts'
import { createTemplates } from './templates.ts'

export type Agents = ReturnType<typeof createAgents>

export function createAgents(foundation: AiDataFoundation, models: ReturnType<typeof createModels>) {
  const { asker } = foundation
  const templates = createTemplates(foundation)
  const instances = createInstances({ ...foundation, ...templates })
  return {
    ...templates,
    ...instances,
    ...createDrafts({ ...foundation, ...models, ...instances }),

    // Until a status is saved, an agent counts as 'active'.
    getAgentStatus: async (templateId: string): Promise<string> =>
      (await asker().read()).agentStatuses[templateId] ?? 'active',

    saveAgentStatus: (templateId: string, status: string): Promise<void> =>
      asker().change(({ agentStatuses }) => void (agentStatuses[templateId] = status)),
  }
}
