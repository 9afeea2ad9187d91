export { default } from '../../../src/page/navigation/EmptyScreen.tsx'
