// Accounts of a build that names no service: one guest, who lives on this computer alone.
import type { StoreApi } from 'zustand/vanilla'

import type { Foundation } from '../messaging/foundation.ts'
import { storageKeys } from '../page/storage/keys.ts'
import type { TextStore } from '../service/surroundings.ts'
import { AuthFlowError } from './failures.ts'
import type { Flows } from './flows/index.ts'
import { readHandle, readIdentifier, readNewLogin } from './flows/identifiers.ts'
import { profileNameParts, validateProfilePassword } from './rules/index.ts'
import { items } from './storedItems.ts'
import type { AuthState, AuthUser } from './types.ts'

/**
 * Offers the same flows as accounts with a service, but keeps a single guest: in `store` for the
 * screens and under `items.guest` for the next start. What would need a service checks its input
 * where it can and then refuses.
 */
export function createLocalAccounts({
  keyValue,
  foundation: { identity, keys, caches },
  store,
  now,
}: {
  keyValue: TextStore
  foundation: Foundation
  store: StoreApi<AuthState>
  now: () => number
}): Flows {
  async function restore() {
    const stored = await keyValue.get(items.guest)
    return stored ? (JSON.parse(stored) as AuthUser) : null
  }
  // Nobody waits for this. A guest that can't be read or parsed counts as none, and `loading` ends
  // either way.
  void restore()
    .catch(() => null)
    .then((user) => store.setState({ user, loading: false }))

  async function show(user: AuthUser) {
    // Written first: if that fails, the store doesn't show a guest whom the next start wouldn't
    // know.
    await keyValue.set(items.guest, JSON.stringify(user))
    store.setState({ user })
  }

  async function change(changes: Partial<AuthUser>) {
    const { user } = store.getState()
    // Does nothing without a guest, so callers that must report this check for one beforehand.
    if (user) await show({ ...user, ...changes })
  }

  async function leave() {
    await keyValue.remove(items.guest)
    store.setState({ user: null })
  }

  async function wipe() {
    const { user } = store.getState()
    const work = [
      keys.clearStoredConversationKeys(),
      identity.clearDeviceIdentity(),
      keyValue.remove(storageKeys.aiWorkspace('local')),
      keyValue.remove(storageKeys.aiWorkspaceUnreadable('local')),
    ]
    // One failed removal must not keep the guest signed in, so failures are passed over and
    // `leave` follows. The user was read before, as the cache is found by id.
    if (user) await Promise.allSettled([...work, caches.clearLocalCache(user.id)])
    await leave()
  }

  const refuse = () => {
    throw new AuthFlowError('welcome.errorGeneric')
  }

  return {
    async checkProfileEntry(handle) {
      readHandle(handle)
      return 'available'
    },
    async createPasswordAccount(login, password) {
      // The checks come before the refusal, so a mistake in the input is reported as such and not
      // as the general error.
      readNewLogin(login)
      validateProfilePassword(password)
      refuse()
    },
    async signInWithPassword(identifier, password) {
      readIdentifier(identifier)
      validateProfilePassword(password)
      refuse()
    },
    async continueAnonymously(typed = '') {
      const handle = readHandle(typed)
      // The time makes the id: at 1000 it is `local-1000`. A failed write reaches the caller as
      // the general error.
      await show({
        id: `local-${now()}`,
        handle,
        displayName: handle,
        isAnonymous: true,
        isLinkedProfile: false,
        isProtected: false,
        needsPhoneOnboarding: false,
      }).catch(refuse)
    },
    finishPhoneSignIn: async () => refuse(),
    refreshProfile: async () => refuse(),
    async protectProfile() {
      throw new Error(store.getState().user ? 'Supabase не подключён' : 'Сессия не найдена')
    },
    async updateProfileName(first, last) {
      if (!store.getState().user) throw new Error('name_save_failed')
      await change({ ...profileNameParts(first, last), needsProfileName: false })
    },
    async updateProfilePhoto(image) {
      if (!store.getState().user) throw new AuthFlowError('photos.saveFailed')
      // Nothing is uploaded: the image's own address serves as both path and URL. No image clears
      // both.
      await change({ avatarPath: image?.uri, avatarUrl: image?.uri })
    },
    markProfileLinked: () => change({ isLinkedProfile: true }),
    signOut: leave,
    deleteEverythingFromDevice: wipe,
    discardRemoteSignedOutSession: wipe,
  }
}
