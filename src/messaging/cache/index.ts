export type * from './types.ts'
export { createCacheSessions } from './sessions.ts'
export { LINK_PREVIEW_MIME, soundtrackOf } from './media/mediaIds.ts'
