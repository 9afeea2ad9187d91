export { ChatScreen } from './ChatScreen.tsx'
export { ChatTargets } from './actions/forward/ChatTargets.tsx'
