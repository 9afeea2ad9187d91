/*
 * Declares what the rest of the application can ask of accounts; there are only types here.
 * Actions that resolve to void hand back no account: who is signed in stands in `store`. `links`,
 * `devices` and `phone` can each be null, so a caller has to check them before use.
 */
import type { StoreApi } from 'zustand/vanilla'

import type { DeviceLinks, LinkedDevices } from './devices/index.ts'
import type { PhoneAuth, PhoneAuthCompletion } from './phone/index.ts'
import type { AuthState, PickedAvatarImage, ProfileEntryState } from './types.ts'

export type AuthActions = {
  /** Whether this build has a service to talk to. */
  configured: boolean
  continueAnonymously: (handle?: string) => Promise<void>
  createPasswordAccount: (login: string, password: string) => Promise<void>
  /**
   * A caller has to be ready for 'available', 'password' and 'occupied' alike.
   */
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
  /**
   * Compare `lastSeenAt` with this `now()` and not with `Date.now()`, which may run ahead or
   * behind.
   */
  devices: (LinkedDevices & { /** By the clock that `lastSeenAt` goes by. */ now: () => number }) | null
  phone: PhoneAuth | null
  /**
   * A vanilla store, so it can be read outside React too, as testing/computer.ts does with
   * `getState()`.
   */
  store: StoreApi<AuthState>
  /** Ends everything that runs by itself. */
  stop(): void
}
