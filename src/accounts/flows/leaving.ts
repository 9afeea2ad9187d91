import type { SupabaseClient } from '@supabase/supabase-js'
import type { StoreApi } from 'zustand/vanilla'

import type { Foundation } from '../../messaging/foundation.ts'
import { withRequestDeadline } from '../../service/deadlines.ts'
import { AuthFlowError, UnreachableError } from '../failures.ts'
import type { KeyBackup } from '../keyBackup/index.ts'
import type { AccountService } from '../service.ts'
import type { Session } from '../session/session.ts'
import { isTemporary } from '../temporary.ts'
import type { AuthState, AuthUser } from '../types.ts'
import type { Wipe } from './wiping.ts'

/** The ways out of an account, and what each leaves on this computer. */
export function createLeaving({
  backend,
  service,
  session,
  store,
  foundation: { device, caches, service: messaging },
  backup,
  wipe,
  endCall,
}: {
  backend: SupabaseClient
  service: AccountService
  session: Session
  store: StoreApi<AuthState>
  foundation: Foundation
  backup: KeyBackup
  wipe: Wipe
  endCall?: (() => Promise<void>) | undefined
}) {
  const currentUser = () => store.getState().user
  const unavailable = () => new AuthFlowError('phoneAuth.errors.unavailable')
  const failed = () => new AuthFlowError('profileRecovery.deleteDeviceFailedTitle')

  async function leave() {
    await session.end()
    session.leave(null)
  }

  /** A token that ran out meanwhile is no refusal, and an account may be gone although nobody heard of it. */
  async function insist(user: AuthUser, request: () => Promise<boolean>): Promise<boolean> {
    const ask = () =>
      request().catch((error: unknown) => (error instanceof UnreachableError ? service.isGone(user) : false))
    if (await ask()) return true
    const { error } = await backend.auth.refreshSession()
    return !error && ask()
  }

  async function deleteAccount(user: AuthUser, request: () => Promise<boolean>) {
    const { data } = await backend.auth.getSession()
    if (data.session?.user.id !== user.id || !(await insist(user, request).catch(() => false))) throw failed()
    await wipe(user.id)
    await leave()
  }

  /** A sign-out from afar is noticed by several watchers, and our own looks just like one to them. */
  let leaving: { deletes: boolean; end: Promise<void> } | undefined
  function once(deletes: boolean, work: () => Promise<void>): Promise<void> {
    leaving ??= { deletes, end: session.flow(work).finally(() => (leaving = undefined)) }
    return leaving.end
  }

  return {
    signOut() {
      const user = currentUser()
      const isGuest = !!user && isTemporary(user)
      return once(isGuest, async () => {
        await endCall?.()
        if (isGuest) {
          const remove = async () =>
            (await service.deleteTemporaryAccount().catch(() => false)) ||
            service.deleteTemporaryAccountDirectly()
          await deleteAccount(user, remove)
          return
        }
        if (user) {
          // What was just written goes with the cache: it gets as long as a request to be sent.
          await withRequestDeadline(() => messaging!.outbox.flushOutbox(true)).catch(() => {})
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
      })
    },

    async deleteEverythingFromDevice() {
      const user = currentUser()
      if (leaving && !leaving.deletes) {
        await leaving.end.catch(() => {})
        if (user && !currentUser()) throw failed() // signed out: nobody is left who could delete the account
      }
      await once(true, async () => {
        await endCall?.()
        await (user ? deleteAccount(user, service.deleteAccount) : leave())
      })
    },

    discardRemoteSignedOutSession: () =>
      once(false, async () => {
        const user = currentUser()
        if (user) await wipe(user.id)
        await leave()
      }),
  }
}
