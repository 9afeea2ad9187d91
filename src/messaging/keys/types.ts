/** The keys of conversations: kept here, asked for, and handed to the devices that lack them. */
export type ConversationKeys = {
  /** Keeps a key. With a person given, the listener (the key backup) is told. */
  storeConversationKey(conversationId: string, key: Uint8Array, userId?: string): Promise<void>
  /** Gives a key that is kept under another name to the conversation it was made for. Null when there is none. */
  moveConversationKey(from: string, conversationId: string, userId: string): Promise<Uint8Array | null>
  /** Null when this device has no key yet; a copy has then been asked for. */
  resolveConversationKey(conversationId: string, userId: string): Promise<Uint8Array | null>
  /** The key when it is in memory already, without waiting. */
  knownConversationKey(conversationId: string): Uint8Array | undefined
  /**
   * The key to seal with: the one that the service hands to everybody. A chat begun just before the line broke may
   * have got another one meanwhile. Null while there is none, or none is certain.
   */
  sendingKey(conversationId: string, userId: string): Promise<Uint8Array | null>
  /** The same when it is in memory already, without waiting. */
  knownSendingKey(conversationId: string): Uint8Array | undefined
  /** Opens the direct chat with a person, and makes its key when the service asks for one. Safe to repeat. */
  openDirectChat(personId: string, userId: string): Promise<{ id: string; missingKeys: number }>
  /**
   * Compares the key kept here with this device's copy at the service and takes the copy when they differ, as
   * after two people started the same chat at once. For events about key copies and texts that won't open.
   * Answers whether the key changed.
   */
  adoptConversationKeyCopy(conversationId: string, userId: string): Promise<boolean>
  listStoredConversationKeyIds(): Promise<Set<string>>
  /** Forgets the given keys, or all. */
  clearStoredConversationKeys(conversationIds?: readonly string[]): Promise<void>
  setConversationKeyStoredListener(
    listener: ((stored: { userId: string; conversationId: string }) => void) | null,
  ): void

  /**
   * Wraps a key for every signed-in device of these people, as of those in a new chat. Refused copies aren't errors:
   * the answer says how many devices each person has and how many of them got the key.
   */
  giveConversationKey(
    conversationId: string,
    key: Uint8Array,
    userId: string,
    people: readonly string[],
  ): Promise<Map<string, KeyReceipt>>
  /** Wraps what other devices lack: one request when nothing is missing. */
  repairAvailableConversationKeyCopies(userId: string): Promise<KeyRepair>
  shareConversationKeysWithLinkedDevice(
    userId: string,
    device: { id: string; name: string; publicKey: string },
  ): Promise<{ transferred: number; total: number }>
  loadActiveConversationIds(userId: string): Promise<Set<string>>
  /** Ends what was planned for later. */
  stop(): void
}

export type KeyReceipt = { devices: number; stored: number }
export type KeyRepair = { repairedConversations: number; wrappedCopies: number }
