/*
 * Shows the settings screen within OfAgent; the creator's agent address redirects here.
 */
import { OfAgent } from '../../../src/ai/agents/OfAgent.tsx'
import { AgentSettingsScreen } from '../../../src/ai/agents/AgentSettingsScreen.tsx'

export default function AgentSettings() {
  return (
    <OfAgent>
      <AgentSettingsScreen />
    </OfAgent>
  )
}
