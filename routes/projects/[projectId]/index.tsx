export { ProjectScreen as default } from '../../../src/ai/projects/ProjectScreen.tsx'
