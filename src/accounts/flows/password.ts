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
  /** Until it succeeds, also after the next start. */
  backUpSoon: () => void
  secure: TextStore
}) {
  /** The answer may be lost after the service has taken the password: then one can sign in with it. */
  async function protect(
    { id, handle }: Profile,
    password: string,
  ): Promise<PasswordLoginTokens | undefined> {
    try {
      await service.protect(id, password)
      return undefined
    } catch (error) {
      if (!(error instanceof UnreachableError)) throw error
      return service.signInByName(handle, password).catch(() => {
        throw error
      })
    }
  }

  return async function givePassword(
    profile: Profile,
    password: string,
    hasPassword: boolean,
  ): Promise<{ user: User; conversations: number }> {
    let conversations = 0
    if (hasPassword) {
      await backup.tryPassword(profile, password)
    } else {
      // First the backup: a password that opens none lets nobody in.
      await backup.usePassword(profile.id, password)
      conversations = await backup.write(profile.id)
    }
    const tokens = await protect(profile, password).finally(() => hasPassword && backUpSoon())
    // Until now the old password held, and the backup with it.
    if (hasPassword) await backup.usePassword(profile.id, password)
    const user = await service.enter(tokens ?? (await service.signInByName(profile.handle, password)))
    if (hasPassword) conversations = await backup.write(profile.id).catch(() => 0)
    await secure.set(items.isProtected(profile.id), '1')
    return { user, conversations }
  }
}
