export { AgentActivityScreen as default } from '../../../src/ai/agents/AgentActivityScreen.tsx'
