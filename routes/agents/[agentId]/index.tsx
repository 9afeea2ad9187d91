export { AgentProfileScreen as default } from '../../../src/ai/agents/AgentProfileScreen.tsx'
