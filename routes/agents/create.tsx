export { AgentCreateScreen as default } from '../../src/ai/agents/create/AgentCreateScreen.tsx'
