export { PhoneContactsScreen as default } from '../src/people/byNumber/PhoneContactsScreen.tsx'
