/*
 * Opens the shared creator dashboard with "earnings" as its section.
 */
import { CreatorDashboardScreen } from '../../src/ai/agents/studio/CreatorDashboardScreen.tsx'

export default function CreatorEarnings() {
  return <CreatorDashboardScreen section="earnings" />
}
