export { NewGroupScreen as default } from '../src/people/groups/new/NewGroupScreen.tsx'
