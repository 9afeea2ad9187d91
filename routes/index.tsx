export { EntryScreen as default } from '../src/accounts/screens/entry/EntryScreen.tsx'
