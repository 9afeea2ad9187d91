import type { AgentMessages } from './agents.ts'

/** The verbs by which agents write into a chat. Their code comes with the first use: most people have no AI room. */
export function createAgentSends(load: () => Promise<AgentMessages>): AgentMessages {
  let loaded: Promise<AgentMessages> | undefined
  const agents = () => (loaded ??= load())
  return {
    sendAgentText: async (...values) => (await agents()).sendAgentText(...values),
    updateAgentActivity: async (...values) => (await agents()).updateAgentActivity(...values),
    sendAgentAttachment: async (...values) => (await agents()).sendAgentAttachment(...values),
    postAgentResult: async (...values) => (await agents()).postAgentResult(...values),
  }
}
