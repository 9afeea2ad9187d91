// Everything that messaging needs from outside itself. The page hands in the bridge, the browser and the
// signed-in client; a test hands in two of each and lets two people talk in one process.
import type { SupabaseClient } from '@supabase/supabase-js'

import type { CacheRequest } from '../lib/bridge.ts'
import type { AppState, TextStore } from '../service/surroundings.ts'
import type { StartSealingWorker } from './crypto/index.ts'

export type Notices = {
  /** The chat on screen while the window is focused. */
  isConversationOpen(conversationId: string): boolean
  activeConversation(): string | null
  messageArrived(notice: {
    conversationId: string
    messageId: string
    createdAt: string
    senderName: string
    preview: string
    soundMuted: boolean
  }): Promise<void>
  dismiss(conversationId: string): void
}

export type Environment = {
  /** Null when this build names no service: messaging then shows its demo chats. */
  backend: SupabaseClient | null
  /** Secrets: keys, tokens. */
  secure: TextStore
  /** Everything else that is small and outlives a restart. */
  keyValue: TextStore
  /** The shell's cache worker; null in a plain page. */
  cache: ((request: CacheRequest) => Promise<unknown>) | null
  fetch: typeof fetch
  /** Seals large files beside the page; without it they are sealed in small slices. */
  startSealingWorker?: StartSealingWorker
  /** Milliseconds since the epoch. */
  now: () => number
  appState: AppState
  notices: Notices
  /** Shown in the list of one's devices. */
  deviceName: string
  /** Whether this build has screens for AI rooms; without them they stay out of the list. */
  showsAiRooms?: boolean
  /** Language of notices, as a code. */
  language: () => string
}
