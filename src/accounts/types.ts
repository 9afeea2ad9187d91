// The records of accounts. What can be done with them stands in `verbs.ts`.

/** The signed-in account. */
export type AuthUser = {
  id: string
  /** The login, in lower case. */
  handle: string
  displayName: string
  email?: string
  phone?: string
  firstName?: string
  lastName?: string
  needsProfileName?: boolean
  needsPhoneOnboarding: boolean
  /** A temporary profile: no password, no phone, no link. */
  isAnonymous: boolean
  isLinkedProfile: boolean
  isProtected: boolean
  avatarPath?: string
  avatarUrl?: string
}

export type ProfileEntryState = 'available' | 'password' | 'occupied'

export type PickedAvatarImage = { uri: string; base64?: string; size?: number }

export type AuthState = {
  user: AuthUser | null
  /** True until the stored session has been read. */
  loading: boolean
  /** While nobody is signed in: a login whose registration was cut short and can be finished with its password. */
  unfinishedLogin?: string | null
}
