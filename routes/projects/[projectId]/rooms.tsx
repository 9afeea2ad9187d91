export { ProjectRoomsScreen as default } from '../../../src/ai/projects/ProjectRoomsScreen.tsx'
