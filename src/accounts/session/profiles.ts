/*
 * Builds an `AuthUser` out of the session's user and its metadata, two flags stored on this
 * computer, and the service's profile row. `describe` works from its arguments alone, `sketch`
 * feeds it the stored flags, and `read` lays the row over that sketch. `follow` in session.ts
 * falls back on `sketch` when `read` fails, so a sketch has to be fit to show without a row.
 */
import type { User } from '@supabase/supabase-js'

import type { Avatars } from '../../messaging/profiles/index.ts'
import type { TextStore } from '../../service/surroundings.ts'
import type { AccountService, ProfileRow } from '../service.ts'
import { items } from '../storedItems.ts'
import type { AuthUser } from '../types.ts'

type Metadata = {
  handle?: string
  display_name?: string
  avatar_path?: string
  ruvo_profile_mode?: string
  ruvo_protected_account?: boolean
  ruvo_linked_account?: boolean
}

/** Accounts with a password have an address there; nothing is ever sent to it. */
const LOGIN_DOMAIN = 'login.talvek.invalid'

type Flags = { isProtected: boolean; isLinked: boolean }

export type Profiles = ReturnType<typeof createProfiles>

export function createProfiles({
  service,
  secure,
  avatars,
}: {
  service: AccountService
  secure: TextStore
  avatars: Pick<Avatars, 'resolveAvatarUrl'>
}) {
  async function readFlags(userId: string): Promise<Flags> {
    const [isProtected, isLinked] = await Promise.all([
      secure.get(items.isProtected(userId)),
      secure.get(items.isLinked(userId)),
    ])
    // Only the exact text '1' sets a flag; a missing item or other text counts as false.
    return { isProtected: isProtected === '1', isLinked: isLinked === '1' }
  }

  /** What the session itself says of its owner. */
  const sketch = async (user: User): Promise<AuthUser> => describe(user, await readFlags(user.id))

  return {
    sketch,

    /** Undefined when the service knows no such profile. */
    async read(user: User, known?: ProfileRow): Promise<AuthUser | undefined> {
      // A row passed as `known` spares the request to the service; the flags are read either way.
      const [profile, row] = await Promise.all([sketch(user), known ?? service.profile(user.id)])
      // `follow` in session.ts takes undefined as the end of the session, so a failed request has
      // to throw instead of ending up here.
      if (!row) return undefined
      // An empty path becomes undefined and, spread after the sketch, still replaces the
      // metadata's path, so the row decides even when it has no photo.
      const avatarPath = row.avatar_path || undefined
      return {
        ...profile,
        handle: row.handle,
        displayName: row.display_name,
        firstName: row.first_name || undefined,
        lastName: row.last_name || undefined,
        needsProfileName: row.profile_name_required,
        avatarPath,
        avatarUrl: await avatars.resolveAvatarUrl(avatarPath),
      }
    },
  }
}

export function describe(user: User, flags: Flags): AuthUser {
  const metadata = user.user_metadata as Metadata
  // An unconfirmed number is left out of the result and doesn't keep a profile from being
  // anonymous.
  const isPhoneConfirmed = !!user.phone && !!user.phone_confirmed_at
  // One sign of the four is enough. This is worked out first because both the display name and
  // `isAnonymous` depend on it.
  const isProtected =
    flags.isProtected ||
    metadata.ruvo_profile_mode === 'protected' ||
    metadata.ruvo_protected_account === true ||
    !!user.email?.endsWith(`@${LOGIN_DOMAIN}`)
  // Without a handle, the id 3F2A9C10-77B1-… gives `user_3f2a9c10`. The lower-casing covers this
  // fallback only; a handle from the metadata is taken as it stands.
  const handle = metadata.handle ?? `user_${user.id.replaceAll('-', '').slice(0, 8)}`.toLowerCase()

  return {
    id: user.id,
    handle,
    displayName: metadata.display_name ?? (user.is_anonymous && !isProtected ? 'Аноним' : handle),
    email: user.email || undefined,
    phone: isPhoneConfirmed ? `+${user.phone!.replace(/^\+/, '')}` : undefined,
    needsPhoneOnboarding: isPhoneConfirmed && user.app_metadata.ruvo_phone_onboarding_required === true,
    isAnonymous:
      !isPhoneConfirmed &&
      !isProtected &&
      (user.is_anonymous === true || metadata.ruvo_profile_mode === 'anonymous'),
    isLinkedProfile: flags.isLinked || metadata.ruvo_linked_account === true,
    isProtected,
    avatarPath: metadata.avatar_path,
  }
}
