export { ContactProfileScreen as default } from '../../src/people/profile/ContactProfileScreen.tsx'
