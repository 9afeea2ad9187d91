/*
 * Shows a project's connections within OfProject; the address without a project redirects to
 * /projects.
 */
import { OfProject } from '../../../src/ai/projects/OfProject.tsx'
import { ProjectConnectionsScreen } from '../../../src/ai/projects/connections/ProjectConnectionsScreen.tsx'

export default function ProjectConnections() {
  return (
    <OfProject>
      <ProjectConnectionsScreen />
    </OfProject>
  )
}
