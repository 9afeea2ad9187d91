/*
 * Gives out the chat screen directly, and the forwarding targets through a dynamic import.
 */
import { later } from '../ui/later.tsx'

export { ChatScreen } from './ChatScreen.tsx'
export const ChatTargets = later(async () => (await import('./actions/forward/ChatTargets.tsx')).ChatTargets)
