export { AgentsScreen as default } from '../../src/ai/agents/AgentsScreen.tsx'
