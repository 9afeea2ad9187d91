import type { AuthUser } from './types.ts'

/** Nobody could come back to such a profile: its end on this computer is its end. */
export const isTemporary = (user: AuthUser) => user.isAnonymous && !user.isLinkedProfile && !user.isProtected
