export { ProjectCreateScreen as default } from '../../src/ai/projects/ProjectCreateScreen.tsx'
