/*
 * Puts the server terminal inside `OfProject` and exports that as the route's default.
 */
import { OfProject } from '../src/ai/projects/OfProject.tsx'
import { ServerTerminalScreen } from '../src/ai/servers/ServerTerminalScreen.tsx'

export default function ServerTerminal() {
  return (
    <OfProject>
      <ServerTerminalScreen />
    </OfProject>
  )
}
