import type { TextStore } from '../../service/surroundings.ts'
import { items } from '../storedItems.ts'
import type { AuthUser } from '../types.ts'

export type Remembered = ReturnType<typeof createRemembered>

/** What the next start may show before the service has answered, or without it. */
export function createRemembered({ secure, keyValue }: { secure: TextStore; keyValue: TextStore }) {
  let last: Promise<void> = Promise.resolve()

  // In the order of the calls: an older profile must not outlive a sign-out.
  function inTurn(work: () => Promise<void>): Promise<void> {
    last = last.then(work).catch((error: unknown) => console.error('accounts', error))
    return last
  }

  return {
    async profile(): Promise<AuthUser | null> {
      const text = await secure.get(items.lastProfile)
      return text ? (JSON.parse(text) as AuthUser) : null
    },
    unfinishedLogin: () => keyValue.get(items.unfinishedLogin),

    setProfile: (user: AuthUser | null) =>
      inTurn(() =>
        user ? secure.set(items.lastProfile, JSON.stringify(user)) : secure.remove(items.lastProfile),
      ),
    setUnfinishedLogin: (login: string | null) =>
      inTurn(() =>
        login ? keyValue.set(items.unfinishedLogin, login) : keyValue.remove(items.unfinishedLogin),
      ),
  }
}
