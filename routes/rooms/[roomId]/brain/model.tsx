export { AgentModelScreen as default } from '../../../../src/ai/agents/model/AgentModelScreen.tsx'
