export { createMessenger, type Messenger } from './engine.ts'
export { createFoundation, type Foundation } from './foundation.ts'
export {
  useConversation,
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
export { inferMediaMimeType, type TransferProgress } from './transfer/index.ts'
export { isStickerAttachment, isVideoNote, localizedMessageText, varietyOf } from './kinds/index.ts'
export { MEDIA_LIMITS, validateAttachment } from './kinds/limits.ts'
export type { MessengerActions } from './session.ts'
export type * from './types.ts'
