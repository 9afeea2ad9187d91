import type { StoreApi } from 'zustand/vanilla'

import { inBackground } from '../../lib/work/matter.ts'
import type { ThisDevice } from '../../messaging/device/index.ts'
import { AuthFlowError, UnreachableError } from '../failures.ts'
import { validateProfilePassword } from '../rules/index.ts'
import type { AccountService } from '../service.ts'
import type { Profiles } from '../session/profiles.ts'
import type { Session } from '../session/session.ts'
import type { AuthState, AuthUser } from '../types.ts'
import type { PasswordGiving } from './password.ts'

/** Adds a password to the signed-in profile, or changes it. */
export function createProtection({
  service,
  session,
  store,
  profiles,
  givePassword,
  device,
}: {
  service: AccountService
  session: Session
  store: StoreApi<AuthState>
  profiles: Profiles
  givePassword: PasswordGiving
  device: ThisDevice
}) {
  async function protect(user: AuthUser, password: string) {
    // What this computer remembers may be older than the password.
    const { isProtected } = await profiles.sketch(await service.currentUser())
    const given = await givePassword(user, password, isProtected)
    const profile = await profiles.read(given.user).catch(() => undefined)
    session.show({ ...(profile ?? user), isAnonymous: false, isProtected: true })
    // The new session must be known as this computer's: removed before that, it would never learn why.
    inBackground(device.ensureDeviceRegistered(user.id))
    return { conversations: given.conversations }
  }

  return async function protectProfile(password: string): Promise<{ conversations: number }> {
    const { user } = store.getState()
    if (!user) throw new Error('Сессия не найдена')
    validateProfilePassword(password)
    try {
      return await session.flow(() => protect(user, password))
    } catch (error) {
      throw error instanceof UnreachableError ? new AuthFlowError('phoneAuth.errors.unavailable') : error
    }
  }
}
