export { AgentSettingsScreen as default } from '../../../src/ai/agents/AgentSettingsScreen.tsx'
