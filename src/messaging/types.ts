// The records of messaging as the whole interface holds them.
import type { BrowserAction, MessageAgent } from '../../supabase/functions/_brain/rules/wire.ts'

export type {
  AgentModelRef,
  BrowserAction,
  MessageAgent,
} from '../../supabase/functions/_brain/rules/wire.ts'

export type GroupRole = 'owner' | 'admin' | 'member'

export type Profile = {
  id: string
  handle: string
  displayName: string
  bio?: string
  avatarUrl?: string
  /** ISO time at which the newest of the person's devices was seen. */
  lastSeenAt?: string
  isOnline?: boolean
}

export type GroupMember = Profile & {
  groupRole?: GroupRole
  canManageAiAgents?: boolean
  canManageAiProject?: boolean
}

/** What a member of an AI room may change there. */
export type AiPermissions = { canManageAiAgents: boolean; canManageAiProject: boolean }

export type ConversationAiRoom = {
  provider: string
  teamMode: string
  allowWeb: boolean
  allowImages: boolean
}

export type Conversation = {
  id: string
  type: 'direct' | 'group'
  title: string
  /** The first two letters of the title, in capitals: shown while there is no picture. */
  avatar: string
  avatarPath?: string
  avatarUrl?: string
  memberCount: number
  isMuted?: boolean
  notificationSoundMutedIndefinitely?: boolean
  notificationSoundMutedUntil?: string
  unreadCount: number
  updatedAt: string
  /** Another device has to hand over the chat's key first. */
  keyMissing?: boolean
  lastMessage: string
  lastMessageKind?: MessageVariety
  lastMessageExpiresAt?: string
  retentionMinutes?: number
  /** When the auto-delete period was last changed: messages written before keep their own expiry from then on. */
  retentionChangedAt?: string
  ownerId?: string
  canManageRetention?: boolean
  canManageMembers?: boolean
  canManageAiAgents?: boolean
  canManageAiProject?: boolean
  members: GroupMember[]
  aiRoom?: ConversationAiRoom
}

export type MessageKind = 'text' | 'image' | 'video' | 'audio' | 'document'
/** What people see: stickers travel as images, and video notes as videos. */
export type MessageVariety = MessageKind | 'sticker' | 'videoNote'
export type MessageStatus = 'sending' | 'sent' | 'delivered' | 'read' | 'failed'

export type MessageReaction = { emoji: string; userIds: string[] }
export type ForwardedFrom = { senderId?: string; senderName: string }

/** A sealed text or payload; byte fields are base64. */
export type EncryptedEnvelope = {
  algorithm: 'XChaCha20-Poly1305'
  version: 1
  ciphertext: string
  nonce: string
  aad: string
}

export type Album = {
  id: string
  index: number
  items: { messageId: string; width: number; height: number }[]
}
export type FileChunks = { version: 1; chunkSize: 4194304 }
export type VideoNote = { version: 1 }
export type Sticker = { version: 1; packId: string; stickerId: string; emoji: string; animated: boolean }

export type AttachmentKind = Exclude<MessageKind, 'text'>
export type FileVariety = Exclude<MessageVariety, 'text'>

export type AttachmentSoundtrack = {
  encryptedPath?: string
  encryptedNonce?: string
  encryptedAad?: string
  mimeType: 'audio/mpeg'
  size?: number
  localUri?: string
}

export type Attachment = {
  id: string
  kind: AttachmentKind
  /** Address of the readable file on this device; looked up anew on each read, never stored. */
  localUri?: string
  encryptedPath?: string
  encryptedNonce?: string
  encryptedAad?: string
  mimeType: string
  fileName?: string
  fileChunks?: FileChunks
  size?: number
  width?: number
  height?: number
  durationMs?: number
  caption?: string
  hasAudio?: boolean
  videoNote?: VideoNote
  album?: Album
  sticker?: Sticker
  soundtrack?: AttachmentSoundtrack
  /** The service has no such file, or another one than the message says: nobody waits for it any longer. */
  isBroken?: true
  /** 0 to 1 while the file moves. */
  transferProgress?: number
}

export type Message = {
  /** A UUID made by the sender. */
  id: string
  conversationId: string
  senderId: string
  /** What the bubble shows. */
  plaintext: string
  kind: MessageKind
  createdAt: string
  editedAt?: string
  expiresAt?: string
  status: MessageStatus
  replyToId?: string
  reactions?: MessageReaction[]
  attachment?: Attachment
  forwardedFrom?: ForwardedFrom
  agent?: MessageAgent
  agentActivity?: 'thinking'
  browserAction?: BrowserAction
  /** As loaded; never stored in the cache. */
  encrypted?: EncryptedEnvelope
  /** Album neighbours that were removed. */
  unavailableAlbumIds?: string[]
}

export type ConversationHistoryState = { ready: boolean; hasEarlier: boolean; hasLater: boolean }

/** What screens read. Every change makes new objects only for what changed. */
export type MessengerState = {
  /** The account that this state belongs to; null while signed out. */
  actorId: string | null
  /** Newest first. */
  conversations: readonly Conversation[]
  /** One window per conversation, oldest first. */
  messages: Readonly<Record<string, readonly Message[]>>
  /** What the newest `searchContacts` found. */
  contacts: readonly Profile[]
  /** True until the first list is shown. */
  loading: boolean
  /** Why the last list load failed, as a sentence for people. */
  error: string | null
  /** Flags of each loaded window. */
  history: Readonly<Record<string, ConversationHistoryState>>
}

export type GroupPhoto = { uri: string; base64?: string; size?: number }
export type NotificationSound = { mutedIndefinitely: boolean; mutedUntil: string | null }
