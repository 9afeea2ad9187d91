import type { StoreApi } from 'zustand/vanilla'

import type { DeviceLinks, LinkedDevices } from './devices/index.ts'
import type { PhoneAuth, PhoneAuthCompletion } from './phone/index.ts'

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

export type AuthActions = {
  /** Whether this build has a service to talk to. */
  configured: boolean
  continueAnonymously: (handle?: string) => Promise<void>
  createPasswordAccount: (login: string, password: string) => Promise<void>
  checkProfileEntry: (handle: string) => Promise<ProfileEntryState>
  signInWithPassword: (identifier: string, password: string, expectedUserId?: string) => Promise<void>
  finishPhoneSignIn: (completion: PhoneAuthCompletion) => Promise<void>
  refreshProfile: () => Promise<void>
  protectProfile: (password: string) => Promise<{ conversations: number }>
  updateProfilePhoto: (image: PickedAvatarImage | null) => Promise<void>
  updateProfileName: (firstName: string, lastName?: string) => Promise<void>
  markProfileLinked: () => Promise<void>
  discardRemoteSignedOutSession: () => Promise<void>
  signOut: () => Promise<void>
  deleteEverythingFromDevice: () => Promise<void>
}

export type Accounts = AuthActions & {
  /** Null without a service. */
  links: DeviceLinks | null
  devices: LinkedDevices | null
  phone: PhoneAuth | null
  store: StoreApi<AuthState>
  /** Ends everything that runs by itself. */
  stop(): void
}
