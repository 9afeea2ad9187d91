export type * from './types.ts'
export { createCacheSessions } from './sessions.ts'
export { isDiskFull } from './media/space.ts'
export { LINK_PREVIEW_MIME, soundtrackOf } from './media/mediaIds.ts'
