export { ProjectsScreen as default } from '../../src/ai/projects/ProjectsScreen.tsx'
