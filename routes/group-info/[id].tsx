export { GroupInfoScreen as default } from '../../src/people/groups/GroupInfoScreen.tsx'
