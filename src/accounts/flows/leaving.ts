import type { SupabaseClient } from '@supabase/supabase-js'
import type { StoreApi } from 'zustand/vanilla'

import type { Foundation } from '../../messaging/foundation.ts'
import type { TextStore } from '../../service/surroundings.ts'
import { AuthFlowError, UnreachableError } from '../failures.ts'
import type { KeyBackup, KeyOwners } from '../keyBackup/index.ts'
import type { AccountService } from '../service.ts'
import type { Session } from '../session/session.ts'
import { items } from '../storedItems.ts'
import { isTemporary } from '../temporary.ts'
import type { AuthState, AuthUser } from '../types.ts'

/** The ways out of an account, and what each leaves on this computer. */
export function createLeaving({
  backend,
  service,
  session,
  store,
  foundation: { identity, device, keys, caches },
  backup,
  owners,
  secure,
}: {
  backend: SupabaseClient
  service: AccountService
  session: Session
  store: StoreApi<AuthState>
  foundation: Foundation
  backup: KeyBackup
  owners: KeyOwners
  secure: TextStore
}) {
  const currentUser = () => store.getState().user
  const unavailable = () => new AuthFlowError('phoneAuth.errors.unavailable')
  const failed = () => new AuthFlowError('profileRecovery.deleteDeviceFailedTitle')

  /** Keys of other people who sign in on this computer stay; one that nobody is known to need goes too. */
  async function wipeKeys(userId: string) {
    const [others, stored] = [await owners.remove(userId), await keys.listStoredConversationKeyIds()]
    await keys.clearStoredConversationKeys([...stored].filter((id) => !others.has(id)))
  }

  async function wipe(userId: string) {
    await Promise.allSettled([
      wipeKeys(userId),
      identity.clearDeviceIdentity(),
      backup.forget(userId),
      secure.remove(items.isProtected(userId)),
      secure.remove(items.isLinked(userId)),
      caches.clearLocalCache(userId),
    ])
    // Last: cut short before, the next start finds this computer signed out and wipes again.
    await device.clearLocalDeviceId(userId).catch(() => {})
  }

  async function leave() {
    await session.end()
    session.leave(null)
  }

  /** A token that ran out meanwhile is no refusal. */
  async function insist(request: () => Promise<boolean>): Promise<boolean> {
    const isDone = () => request().catch(() => false)
    if (await isDone()) return true
    const { error } = await backend.auth.refreshSession()
    return !error && isDone()
  }

  async function deleteAccount(user: AuthUser, request: () => Promise<boolean>) {
    const { data } = await backend.auth.getSession()
    if (data.session?.user.id !== user.id || !(await insist(request))) throw failed()
    await wipe(user.id)
    await leave()
  }

  /** A sign-out from afar is noticed by several watchers, and our own looks just like one to them. */
  let leaving: Promise<void> | undefined
  function once(work: () => Promise<void>): Promise<void> {
    leaving ??= session.flow(work).finally(() => (leaving = undefined))
    return leaving
  }

  return {
    signOut: () =>
      once(async () => {
        const user = currentUser()
        if (user && isTemporary(user)) {
          const remove = async () =>
            (await service.deleteTemporaryAccount().catch(() => false)) ||
            service.deleteTemporaryAccountDirectly()
          await deleteAccount(user, remove)
          return
        }
        if (user) {
          // The newest keys may not be in it yet. Whoever can't be heard can't sign out either.
          await backup.write(user.id).catch((error: unknown) => {
            if (error instanceof UnreachableError) throw unavailable()
          })
          await device.markDeviceSignedOut(user.id).catch(() => {
            throw unavailable()
          })
          await Promise.allSettled([device.clearLocalDeviceId(user.id), caches.clearLocalCache(user.id)])
        }
        await leave()
      }),

    deleteEverythingFromDevice: () =>
      once(async () => {
        const user = currentUser()
        return user ? deleteAccount(user, service.deleteAccount) : leave()
      }),

    discardRemoteSignedOutSession: () =>
      once(async () => {
        const user = currentUser()
        if (user) await wipe(user.id)
        await leave()
      }),
  }
}
