export { AgentPermissionsScreen as default } from '../../../src/ai/agents/permissions/AgentPermissionsScreen.tsx'
