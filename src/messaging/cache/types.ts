import type { Attachment, AttachmentKind, Conversation, Message } from '../types.ts'

export type Cursor = { createdAt: string; id: string }
/** What stood when a page was asked of the service; a removal since then makes its answer stale. */
export type HistoryRead = { room: string; roomEpoch: number; removalEpoch: number }

export type MediaStats = { kind: AttachmentKind; bytes: number; count: number }
export type MediaWriteOptions = {
  /** Epochs noted before slow work: a removal or clearing since then refuses the write. */
  roomEpoch?: number
  mediaEpoch?: number
  expires?: string
  /** Kept until the outbox lets it go. */
  pinned?: boolean
}
export type MediaName = { id: string; mime: string }

/** Whatever waits to be sent; the outbox alone knows more about it. */
export type QueuedEntry = {
  id: string
  room: string
  /** Rises with each new entry and never changes: the order in which they were written. */
  order: number
  items: { message: Message }[]
}

/** One account's history, media and unsent messages on this computer. */
export type LocalCache = {
  readonly userId: string
  readonly valid: boolean
  /** Throws `cache_session_changed` once the cache is closed. */
  check(): void

  roomEpoch(conversationId: string): number
  isRemoved(messageId: string): Promise<boolean>
  /** Removed since the cache was opened; without asking the database. */
  isRemovedNow(messageId: string): boolean
  beginHistoryRead(conversationId: string): HistoryRead
  /** Forgets removals of messages that the service still lists, unless something was removed meanwhile. */
  reconcileLiveMessageIds(read: HistoryRead, messageIds: readonly string[]): Promise<void>

  /** Newest first. Needs nothing but the database, so a start can show the list at once. */
  conversations(): Promise<Conversation[]>
  /** Oldest first; without a cursor the newest ones. */
  page(conversationId: string, cursor?: Cursor, limit?: number, after?: boolean): Promise<Message[]>
  persist(
    conversations: readonly Conversation[],
    messagesByConversation: Readonly<Record<string, readonly Message[]>>,
  ): Promise<void>
  /** With the addresses of their files, and with what is gone of their albums. */
  withFiles(messages: readonly Message[]): Promise<Message[]>
  rememberDimensions(messageId: string, width: number, height: number): Promise<void>
  historyBytes(): Promise<number>

  /**
   * One expiry for everything that a conversation holds; none keeps it. What was written after `changedAt` and
   * comes in later keeps its own.
   */
  setRetention(conversationId: string, expiresAt?: string, changedAt?: string): Promise<void>
  removeMessage(messageId: string, attachment?: Attachment): Promise<void>
  /** Clears a conversation's history; with `forget` the conversation itself goes too. */
  removeRoom(conversationId: string, forget?: boolean): Promise<void>
  /** Forgets every cached conversation that isn't listed. Only for the complete list of a valid session. */
  reconcileRooms(liveIds: readonly string[]): Promise<void>
  expire(): Promise<void>

  readonly mediaEpoch: number
  mediaKey(messageId: string, mime: string): string
  /** Address of a file already asked for, without asking the shell again. */
  cachedUri(messageId: string, mime: string, size?: number): string | undefined
  media(messageId: string, mime: string, size?: number): Promise<string | null>
  putMedia(
    messageId: string,
    conversationId: string,
    mime: string,
    bytes: Uint8Array,
    options?: MediaWriteOptions,
  ): Promise<string>
  putMediaStream(
    messageId: string,
    conversationId: string,
    mime: string,
    size: number,
    chunks: AsyncIterable<Uint8Array>,
    options?: MediaWriteOptions,
  ): Promise<string>
  /** Keeps a file from eviction while it is in use; gives the function that lets it go. */
  pin(messageId: string, mime: string): () => void
  discardMedia(messageId: string, mime: string): Promise<void>
  clearMedia(kinds: readonly AttachmentKind[]): Promise<void>
  stats(): Promise<MediaStats[]>
  mimeForUri(uri: string): Promise<string | undefined>

  /** The place of the next new entry. */
  nextOutboxOrder(): number
  /** In the order in which they were written. */
  outbox(): Promise<QueuedEntry[]>
  /** One of them as it stands now, without waiting. */
  queued(entryId: string): QueuedEntry | undefined
  hasPendingOutbox(): Promise<boolean>
  /** False when the disk is full: then only memory has it. */
  putOutbox<Entry extends QueuedEntry>(entry: Entry): Promise<boolean>
  removeOutbox(entryId: string, media?: readonly MediaName[]): Promise<void>
  /** Drops an entry from memory alone. One that the disk still has is queued again after a restart. */
  forgetOutbox(entryId: string): void
}

/** The cache of whoever is signed in. */
export type CacheSessions = {
  /**
   * Opens that person's cache and closes the one before it. The same person again: the same cache. With null
   * nothing is lost: a session that ran out isn't a sign-out.
   */
  selectLocalCacheActor(userId: string | null): Promise<LocalCache | null>
  /** The current cache; null for anybody but the selected person. */
  getLocalCache(userId?: string): Promise<LocalCache | null>
  /** The open cache, without waiting. */
  activeLocalCache(): LocalCache | null
  /** At sign-out: closes and removes that person's cache, unsent messages included. */
  clearLocalCache(userId: string): Promise<void>
  /**
   * For whoever could not remove or clear something: the broken cache goes, and a fresh one takes its place with
   * the unsent messages and their files. Gives the fresh one.
   */
  replaceLocalCache(broken: LocalCache): Promise<LocalCache | null>

  observeMessageRemovals(listener: (cache: LocalCache, messageId: string) => void): () => void
  observeCacheEvictions(listener: (uri: string) => void): () => void
  /** A cache was closed, and with it every address of a file that it gave. */
  observeCacheEnds(listener: () => void): () => void
  observeMediaClears(listener: (cache: LocalCache, kinds: readonly AttachmentKind[]) => void): () => void
}
