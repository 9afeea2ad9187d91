export { CreatorDashboardScreen as default } from '../../src/ai/agents/studio/CreatorDashboardScreen.tsx'
