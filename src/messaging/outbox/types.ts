import type { QueuedEntry } from '../cache/index.ts'
import type { FileUploadState } from '../transfer/index.ts'
import type { EncryptedEnvelope, Message } from '../types.ts'

export type OutboxItem = {
  message: Message
  envelope?: EncryptedEnvelope
  /** Came after the envelope was made: sent as an update, after the message itself. */
  edit?: { envelope: EncryptedEnvelope; editedAt: string }
  /** A file that was sealed as a whole; it lies at the service. */
  file?: { nonce: string; aad: string; path: string }
  /** A document that is sealed in chunks. */
  chunkedFile?: FileUploadState
}

/** One message, or an album. Never changed in place: each step stores a new record. */
export type OutboxEntry = Omit<QueuedEntry, 'items'> & {
  items: OutboxItem[]
  attempts: number
  /** Milliseconds since the epoch. */
  nextAttempt: number
  /** The service has all rows. */
  committed?: boolean
}

/** Sends messages, however long it takes and whatever happens meanwhile. */
export type Outbox = {
  /** Messages of one conversation: an album, or one alone. False when no cache is open for the sender. */
  enqueueMessages(messages: readonly Message[]): Promise<boolean>
  /** Forced: without regard to the delay after a failure. */
  flushOutbox(force?: boolean): Promise<void>
  /** True when the text was still here; false: it must be changed at the service. */
  editQueuedText(message: Message, envelope: EncryptedEnvelope): Promise<boolean>
  /** Runs the server's step while these messages hold still, then drops them. A failed step drops nothing. */
  cancelQueuedMessages(messageIds: readonly string[], serverStep?: () => Promise<void>): Promise<void>
  cancelQueuedRoom(conversationId: string, serverStep: () => Promise<void>): Promise<void>
  /** Told of each queued message whose state changed, as copies. */
  observeOutbox(listener: (messages: Message[]) => void): () => void
}
