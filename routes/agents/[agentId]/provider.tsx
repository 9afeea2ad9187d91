export { ProviderConnectionsScreen as default } from '../../../src/ai/agents/providers/ProviderConnectionsScreen.tsx'
