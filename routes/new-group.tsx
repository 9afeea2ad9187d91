export { NewGroupScreen as default } from '../src/people/groups/NewGroupScreen.tsx'
