/*
 * Signs somebody up with just a handle and shows the new profile once it has been read back. The
 * handle is checked before the sign-up, again if that fails, and once more on the finished
 * profile, since somebody else may take it in between.
 */
import { AuthFlowError } from '../failures.ts'
import type { AccountService } from '../service.ts'
import type { Profiles } from '../session/profiles.ts'
import type { Session } from '../session/session.ts'
import { readHandle } from './identifiers.ts'

/** A profile without a password: it lives as long as it stays signed in. */
export function createTemporaryProfiles({
  service,
  session,
  profiles,
}: {
  service: AccountService
  session: Session
  profiles: Profiles
}) {
  async function create(typed: string, handle: string) {
    const occupied = () => new AuthFlowError('welcome.errorOccupiedHandle', { handle })
    const isFree = await service.isHandleAvailable(handle).catch(() => {
      throw new AuthFlowError('welcome.errorCheckHandle')
    })
    if (!isFree) throw occupied()
    const name = typed.trim().replace(/^@/, '').normalize('NFC')
    const user = await service.signUp({ handle, display_name: name }).catch(async () => {
      const isStillFree = await service.isHandleAvailable(handle).catch(() => true)
      throw isStillFree ? new AuthFlowError('welcome.errorCreateProfile') : occupied()
    })
    const profile = await profiles.read(user)
    if (!profile) throw new AuthFlowError('welcome.errorProfilePending')
    // The profile came back with another handle than the one asked for. The account is deleted
    // first, while its session still exists, and then the session ends.
    if (profile.handle.toLowerCase() !== handle) {
      await service.deleteTemporaryAccount()
      await session.end()
      throw occupied()
    }
    session.show(profile)
  }

  return async function continueAnonymously(typed = '') {
    const handle = readHandle(typed)
    try {
      await session.flow(() => create(typed, handle))
    } catch (error) {
      throw error instanceof AuthFlowError ? error : new AuthFlowError('welcome.errorGeneric')
    }
  }
}
