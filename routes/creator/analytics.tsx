/*
 * Opens the shared creator dashboard with "analytics" as its section.
 */
import { CreatorDashboardScreen } from '../../src/ai/agents/studio/CreatorDashboardScreen.tsx'

export default function CreatorAnalytics() {
  return <CreatorDashboardScreen section="analytics" />
}
