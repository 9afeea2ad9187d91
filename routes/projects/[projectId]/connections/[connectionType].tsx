import { OfProject } from '../../../../src/ai/projects/OfProject.tsx'
import { ConnectionSetupScreen } from '../../../../src/ai/projects/connections/setup/ConnectionSetupScreen.tsx'

export default function ConnectionSetup() {
  return (
    <OfProject>
      <ConnectionSetupScreen />
    </OfProject>
  )
}
