/*
 * Shows the model screen within OfAgent, as the agent's activity route does.
 */
import { OfAgent } from '../../../src/ai/agents/OfAgent.tsx'
import { AgentModelScreen } from '../../../src/ai/agents/model/AgentModelScreen.tsx'

export default function AgentModel() {
  return (
    <OfAgent>
      <AgentModelScreen />
    </OfAgent>
  )
}
