/*
 * Shows the activity screen within OfAgent; the project route wraps the same screen in OfProject.
 */
import { OfAgent } from '../../../src/ai/agents/OfAgent.tsx'
import { AgentActivityScreen } from '../../../src/ai/agents/AgentActivityScreen.tsx'

export default function AgentActivity() {
  return (
    <OfAgent>
      <AgentActivityScreen />
    </OfAgent>
  )
}
