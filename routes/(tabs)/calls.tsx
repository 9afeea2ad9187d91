export { EmptyTab as default } from '../../src/frame/navigation/EmptyScreen.tsx'
