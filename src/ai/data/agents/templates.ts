import { answer } from '../../../service/requests.ts'
import { OFFICIAL_AGENT_TEMPLATES } from '../catalogue/index.ts'
import type { AiDataFoundation } from '../foundation/index.ts'
import type { AgentTemplate } from '../records/index.ts'
import { AGENT_TEMPLATE_COLUMNS, agentTemplateFromRow, draftAsTemplate } from '../rows/index.ts'

/** The agents that there are, whoever made them. */
export function createTemplates({ backend, asker }: AiDataFoundation) {
  /** As the service has it, for everybody who may see it. */
  async function publishedTemplate(templateId: string): Promise<AgentTemplate | undefined> {
    if (!backend) return undefined
    const [row] = await answer<unknown[]>(
      backend.from('ai_agent_templates').select(AGENT_TEMPLATE_COLUMNS).eq('id', templateId),
    )
    return agentTemplateFromRow(row)
  }

  return {
    publishedTemplate,

    /** The platform's own, from which rooms are put together. */
    async listRoomAgents(): Promise<AgentTemplate[]> {
      if (!backend) return [...OFFICIAL_AGENT_TEMPLATES]
      const rows = await answer<unknown[]>(
        backend
          .from('ai_agent_templates')
          .select(AGENT_TEMPLATE_COLUMNS)
          .eq('official', true)
          .in('template_kind', ['core', 'workflow'])
          .eq('status', 'published')
          .order('id'),
      )
      const agents = rows.flatMap((row) => agentTemplateFromRow(row) ?? [])
      if (!agents.length) throw new Error('room_agent_catalog_unavailable')
      return agents
    },

    listOfficialAgents: async (): Promise<AgentTemplate[]> => [...OFFICIAL_AGENT_TEMPLATES],

    /** Nothing when there is no such agent: never another one in its place. */
    async getAgentTemplate(templateId: string): Promise<AgentTemplate | undefined> {
      const builtIn = OFFICIAL_AGENT_TEMPLATES.find(({ id }) => id === templateId)
      if (builtIn) return builtIn
      const draft = (await asker().read()).drafts[templateId]
      return draft ? draftAsTemplate(draft) : publishedTemplate(templateId)
    },
  }
}
