/*
 * Chooses between the common setup screen, wrapped in OfProject, and a redirect for connection
 * types that ownScreen gives an address.
 */
import { ownScreen } from '../../../../src/ai/projects/connections/connectionScreen.ts'
import { ConnectionSetupScreen } from '../../../../src/ai/projects/connections/setup/ConnectionSetupScreen.tsx'
import { OfProject } from '../../../../src/ai/projects/OfProject.tsx'
import { Redirect, useScreenParams } from '../../../../src/page/navigation/index.ts'

export default function ConnectionSetup() {
  const { connectionType = '', projectId } = useScreenParams()
  const elsewhere = ownScreen(connectionType, projectId)
  // Decided before anything else renders, so a redirected type never mounts the setup screen.
  if (elsewhere) return <Redirect to={elsewhere} />
  return (
    <OfProject>
      <ConnectionSetupScreen />
    </OfProject>
  )
}
