/*
 * Redirects to the agent's settings, carrying agentId over; a missing one becomes ''.
 */
import { hrefOf, Redirect, useScreenParams } from '../../../src/page/navigation/index.ts'

export default function CreatorAgentRedirect() {
  const { agentId = '' } = useScreenParams()
  return <Redirect to={hrefOf('/agents/[agentId]/settings', { agentId })} />
}
