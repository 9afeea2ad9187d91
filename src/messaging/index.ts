export { createMessenger, type Messenger } from './engine.ts'
export { createFoundation, type Foundation } from './foundation.ts'
export {
  useConversation,
  useMembers,
  useMessage,
  useMessageIds,
  useMessengerState,
  useTransferProgress,
} from './hooks.ts'
export { MessengerProvider, useMessenger, type MountedMessenger } from './MessengerProvider.tsx'
export {
  hasAutomaticPhoneHandle,
  matchesPeopleSearch,
  ownProfileIdentifier,
  peopleSearchKey,
  publicProfileHandle,
  withoutCapitals,
} from './profiles/index.ts'
export { ChatPresenceLabel, lastSeenLabel, useChatActivity, useChatPresence } from './presence/index.ts'
export { firstPreviewUrl, publicPreviewUrl, videoProvider, type LinkPreview } from './previews/index.ts'
export {
  decodeDocumentText,
  documentMimeType,
  documentRefusal,
  FILE_CHUNKS,
  fileMimeType,
  inferMediaMimeType,
  readDocumentBytes,
  textDocumentType,
  type FileSource,
  type TransferProgress,
} from './transfer/index.ts'
export { FILE_MAX_BYTES, validFileName, validFileSize } from './payloads/file.ts'
export {
  isStickerAttachment,
  isVideoNote,
  localizedMessageText,
  parseStickerMetadata,
  varietyOf,
  VIDEO_NOTE_MAX_BYTES,
  VIDEO_NOTE_MAX_DURATION_MS,
} from './kinds/index.ts'
export { soundtrackOf, type LocalCache } from './cache/index.ts'
export type { RestoredAttachment } from './store/files/restore.ts'
export { MEDIA_LIMITS, validateAttachment } from './kinds/limits.ts'
export type { MessengerActions } from './session.ts'
export type * from './types.ts'
