export { ProjectConnectionsScreen as default } from '../../../src/ai/projects/connections/ProjectConnectionsScreen.tsx'
