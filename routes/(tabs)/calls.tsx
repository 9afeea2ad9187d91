export { EmptyTab as default } from '../../src/page/navigation/EmptyScreen.tsx'
