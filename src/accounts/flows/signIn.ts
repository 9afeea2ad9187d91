import { isRemoteDeviceSignedOutError, type ThisDevice } from '../../messaging/device/index.ts'
import { statusOf } from '../../service/errors.ts'
import type { TextStore } from '../../service/surroundings.ts'
import { AuthFlowError, UnreachableError } from '../failures.ts'
import type { KeyBackup } from '../keyBackup/index.ts'
import { validateProfilePassword } from '../rules/index.ts'
import type { AccountService } from '../service.ts'
import type { Profiles } from '../session/profiles.ts'
import type { Session } from '../session/session.ts'
import { items } from '../storedItems.ts'
import { readIdentifier, type Identifier } from './identifiers.ts'

export function createSignIn({
  service,
  session,
  profiles,
  backup,
  device,
  secure,
}: {
  service: AccountService
  session: Session
  profiles: Profiles
  backup: KeyBackup
  device: ThisDevice
  secure: TextStore
}) {
  /** A computer that was signed out from afar comes back as a new one. */
  async function registerDevice(userId: string) {
    try {
      await device.ensureDeviceRegistered(userId)
    } catch (error) {
      if (!isRemoteDeviceSignedOutError(error)) throw error
      await device.clearLocalDeviceId(userId)
      await device.ensureDeviceRegistered(userId)
    }
  }

  /**
   * Everything is read before anything is kept, and the session comes last: an attempt that fails leaves this
   * computer as it was, and one that is cut short never leaves somebody signed in without their keys.
   */
  async function enter({ phone, handle }: Identifier, password: string, expectedUserId: string | undefined) {
    const tokens = await (phone
      ? service.signInByPhonePassword(phone, password)
      : service.signInByName(handle!, password))
    const { userId } = tokens
    if (expectedUserId && userId !== expectedUserId) throw new AuthFlowError('profileRecovery.loginFailed')
    const [opened, row] = await Promise.all([backup.open(tokens, password), service.profile(userId, tokens)])
    if (!row) throw new AuthFlowError('welcome.errorProfilePending')

    await backup.restore(userId, opened)
    if (opened.behind) await backup.usePassword(userId, password)
    await secure.set(items.isProtected(userId), '1')
    const user = await service.enter(tokens)
    await registerDevice(userId).catch(() => {}) // tried again as long as somebody is signed in
    const profile = (await profiles.read(user, row))!
    session.show({ ...profile, isAnonymous: false, isProtected: true })
  }

  return async function signInWithPassword(typed: string, password: string, expectedUserId?: string) {
    const identifier = readIdentifier(typed)
    validateProfilePassword(password)
    try {
      await session.flow(() => enter(identifier, password, expectedUserId))
    } catch (error) {
      throw error instanceof AuthFlowError ? error : new AuthFlowError(reasonOf(error))
    }
  }
}

function reasonOf(error: unknown) {
  if (error instanceof UnreachableError) return 'phoneAuth.errors.unavailable'
  return statusOf(error) === 429 ? 'phoneAuth.errors.rate_limited' : 'profileRecovery.loginFailed'
}
