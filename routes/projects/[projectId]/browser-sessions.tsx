/*
 * Shows the browser sessions screen within OfProject; the address without a project redirects to
 * /projects.
 */
import { OfProject } from '../../../src/ai/projects/OfProject.tsx'
import { BrowserSessionsScreen } from '../../../src/ai/projects/browser/BrowserSessionsScreen.tsx'

export default function ProjectBrowserSessions() {
  return (
    <OfProject>
      <BrowserSessionsScreen />
    </OfProject>
  )
}
