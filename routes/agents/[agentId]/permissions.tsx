/*
 * Puts the permissions screen inside OfAgent, so that it renders as that wrapper's child.
 */
import { OfAgent } from '../../../src/ai/agents/OfAgent.tsx'
import { AgentPermissionsScreen } from '../../../src/ai/agents/permissions/AgentPermissionsScreen.tsx'

export default function AgentPermissions() {
  return (
    <OfAgent>
      <AgentPermissionsScreen />
    </OfAgent>
  )
}
