/*
 * Changes the signed-in profile, reads it anew, and finishes a phone sign-in that made an account.
 * Each edit reaches the service or the storage first and the store only afterwards, through the
 * session, so a failed one leaves the shown profile as it was. The edits take the user from the
 * store before they ask and check again afterwards that the same one is still there.
 */
import type { SupabaseClient } from '@supabase/supabase-js'
import type { StoreApi } from 'zustand/vanilla'

import type { Avatars } from '../../messaging/profiles/index.ts'
import type { TextStore } from '../../service/surroundings.ts'
import { AuthFlowError } from '../failures.ts'
import { profileNameParts } from '../rules/index.ts'
import type { AccountService } from '../service.ts'
import type { Profiles } from '../session/profiles.ts'
import type { Session } from '../session/session.ts'
import { items } from '../storedItems.ts'
import type { PhoneAuthCompletion } from '../phone/index.ts'
import type { AuthState, AuthUser, PickedAvatarImage } from '../types.ts'

export function createProfileEdits({
  backend,
  service,
  session,
  store,
  profiles,
  avatars,
  secure,
}: {
  backend: SupabaseClient
  service: AccountService
  session: Session
  store: StoreApi<AuthState>
  profiles: Profiles
  avatars: Avatars
  secure: TextStore
}) {
  const unavailable = () => new AuthFlowError('phoneAuth.errors.unavailable')

  /** Somebody else may have signed in while the service was asked. */
  function change(userId: string, changes: Partial<AuthUser>) {
    // Read again, so that the changes are laid over the profile as it is now and another edit that
    // ended in the meantime is kept.
    const { user } = store.getState()
    if (user?.id === userId) session.show({ ...user, ...changes })
  }

  return {
    async updateProfileName(first: string, last = '') {
      const { user } = store.getState()
      if (!user) throw new Error('name_save_failed')
      const { firstName, lastName } = profileNameParts(first, last)
      const saved = await service.saveName(firstName, lastName).catch(() => undefined)
      // A failed request arrives here as undefined, whose id never equals the user's, so it ends
      // in the same error as an answer for another profile.
      if (saved?.id !== user.id) throw new Error('name_save_failed')
      change(user.id, {
        displayName: saved.display_name,
        handle: saved.handle,
        firstName: saved.first_name ?? undefined,
        lastName: saved.last_name ?? undefined,
        needsProfileName: false,
      })
    },

    async updateProfilePhoto(image: PickedAvatarImage | null) {
      const { user } = store.getState()
      if (!user) throw new AuthFlowError('photos.saveFailed')
      if (image) {
        const { path, url } = await avatars.uploadProfileAvatar(user.id, image, user.avatarPath)
        // Without a url from the upload, the picked image's own uri is shown.
        change(user.id, { avatarPath: path, avatarUrl: url ?? image.uri })
      } else {
        await avatars.removeProfileAvatar(user.id, user.avatarPath)
        // Both keys must be present: spread over the user, an undefined value replaces the old
        // one, while a left-out key would keep it.
        change(user.id, { avatarPath: undefined, avatarUrl: undefined })
      }
    },

    async markProfileLinked() {
      const { user } = store.getState()
      if (!user) return
      await secure.set(items.isLinked(user.id), '1')
      change(user.id, { isLinkedProfile: true })
    },

    async refreshProfile() {
      const { data } = await backend.auth.refreshSession()
      if (!data.user) throw unavailable()
      const profile = await profiles.read(data.user)
      if (!profile) throw unavailable()
      session.show(profile)
    },

    /** The end of a sign-in by phone that made a new account. */
    async finishPhoneSignIn({ created, tokenHash, userId }: PhoneAuthCompletion) {
      if (!created || !tokenHash || store.getState().user) throw unavailable()
      await session.flow(async () => {
        const { data } = await backend.auth.verifyOtp({ token_hash: tokenHash, type: 'email' })
        // The token has to belong to the account the phone sign-in named, with its phone
        // confirmed. If not, or if the profile can't be read, the session that verifying began is
        // ended before the error is thrown.
        const isExpected = data.user?.id === userId && !!data.user.phone_confirmed_at
        const profile = isExpected && (await profiles.read(data.user!).catch(() => undefined))
        if (profile) return session.show(profile)
        await session.end()
        throw unavailable()
      })
    },
  }
}
