export { default } from '../../src/frame/navigation/EmptyScreen.tsx'
