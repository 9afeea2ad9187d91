import type { AuthUser } from '../../accounts/index.ts'
import { AI_PLATFORM_ENABLED, isAiPlatformPath } from '../../page/navigation/index.ts'
import { validCloudRoute } from './watchers/cloudRoutes.ts'

type Needs = Pick<AuthUser, 'needsProfileName' | 'needsPhoneOnboarding'>

/** Where somebody has to go before anything else; undefined when they may stay. */
export function redirectFrom(path: string, user: Needs | null): string | undefined {
  if (!AI_PLATFORM_ENABLED && isAiPlatformPath(path)) return user ? '/chats' : '/'
  // One after the other: whoever needs both would otherwise be sent to and fro for ever.
  const needed = user?.needsProfileName
    ? '/profile-onboarding'
    : user?.needsPhoneOnboarding
      ? '/phone-onboarding'
      : undefined
  if (needed) return needed === path ? undefined : needed
  return user && path === '/' ? '/chats' : undefined
}

/** Whether somebody has to be signed in to be here. Links are kept for them until they are. */
export const isPrivate = (path: string) => path !== '/' && !path.startsWith('/_') && !validCloudRoute(path)
