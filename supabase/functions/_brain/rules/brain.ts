import type { MessageAgent } from './wire.ts'

/** The Brain of each room, as messages name it. */
export const BRAIN: MessageAgent = { id: 'ruvo-brain', name: 'Talvek Brain', role: 'Brain', emoji: '🧠' }
