export type * from './types.ts'
export { createCacheSessions } from './sessions.ts'
export { LINK_PREVIEW_MIME, mediaKind, soundtrackOf } from './media/mediaIds.ts'
