/*
 * Opens the creator dashboard, shared with its sibling routes, at "agents".
 */
import { CreatorDashboardScreen } from '../../../src/ai/agents/studio/CreatorDashboardScreen.tsx'

export default function CreatorAgents() {
  return <CreatorDashboardScreen section="agents" />
}
