export { PhoneLinkScreen as default } from '../src/accounts/screens/phone/PhoneLinkScreen.tsx'
