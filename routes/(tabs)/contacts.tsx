export { ContactsTabScreen as default } from '../../src/people/search/ContactsTabScreen.tsx'
