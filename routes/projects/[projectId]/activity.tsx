/*
 * Shows the activity screen that agents have too, here within OfProject instead of OfAgent.
 */
import { OfProject } from '../../../src/ai/projects/OfProject.tsx'
import { AgentActivityScreen } from '../../../src/ai/agents/AgentActivityScreen.tsx'

export default function ProjectActivity() {
  return (
    <OfProject>
      <AgentActivityScreen />
    </OfProject>
  )
}
