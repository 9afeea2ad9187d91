import type { User } from '@supabase/supabase-js'

import type { TextStore } from '../../service/surroundings.ts'
import { UnreachableError } from '../failures.ts'
import type { KeyBackup } from '../keyBackup/index.ts'
import type { AccountService, PasswordLoginTokens } from '../service.ts'
import { items } from '../storedItems.ts'

type Profile = { id: string; handle: string }

export type PasswordGiving = ReturnType<typeof createPasswordGiving>

/** Gives the signed-in profile a password and goes on in the session that belongs to it. */
export function createPasswordGiving({
  service,
  backup,
  backUpSoon,
  secure,
}: {
  service: AccountService
  backup: KeyBackup
  /** Until it succeeds, also after the next start; but first what `settle` has to find out, again until it succeeds. */
  backUpSoon: (settle?: () => Promise<void>) => void
  secure: TextStore
}) {
  /** The answer may be lost after the service has taken the password: then one can sign in with it. */
  async function protect(
    profile: Profile,
    password: string,
    hasPassword: boolean,
  ): Promise<PasswordLoginTokens | undefined> {
    try {
      await service.protect(profile.id, password)
      return undefined
    } catch (error) {
      if (!(error instanceof UnreachableError)) throw error
      return service.signInByName(profile.handle, password).catch((reason: unknown) => {
        if (hasPassword && reason instanceof UnreachableError) backUpSoon(() => findOut(profile, password))
        throw error
      })
    }
  }

  /** Whoever reads that their change failed may leave it at that, and yet no other computer could open the backup. */
  async function findOut({ id, handle }: Profile, password: string) {
    const isTaken = await service.signInByName(handle, password).catch((error: unknown) => {
      if (error instanceof UnreachableError) throw error
    })
    if (isTaken) await backup.usePassword(id, password)
  }

  return async function givePassword(
    profile: Profile,
    password: string,
    hasPassword: boolean,
  ): Promise<{ user: User; conversations: number }> {
    let conversations = 0
    if (!hasPassword) {
      // First the backup: a password that opens none lets nobody in.
      await backup.usePassword(profile.id, password)
      conversations = await backup.write(profile.id)
    }
    const tokens = await protect(profile, password, hasPassword)
    if (hasPassword) {
      // Until now the old password held, and the backup with it. Whatever fails from here on, it has to follow.
      await backup.usePassword(profile.id, password)
      backUpSoon()
    }
    const user = await service.enter(tokens ?? (await service.signInByName(profile.handle, password)))
    if (hasPassword) conversations = await backup.write(profile.id).catch(() => 0)
    await secure.set(items.isProtected(profile.id), '1')
    return { user, conversations }
  }
}
