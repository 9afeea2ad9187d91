export { CallsTabScreen as default } from '../../src/calls/tab/CallsTabScreen.tsx'
