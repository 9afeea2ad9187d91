// A computer on which people sign in, in plain Node: the real client on a network that a test can cut, and a disk
// that outlives the application.
import { createClient } from '@supabase/supabase-js'

import type { Service } from '../../../dev/service/index.ts'
import type { Environment } from '../../messaging/environment.ts'
import { createFoundation } from '../../messaging/foundation.ts'
import { createMemoryStore } from '../../messaging/testing/index.ts'
import { withFunctionErrors } from '../../service/functionErrors.ts'
import type { TextStore } from '../../service/surroundings.ts'
import { createTestAppState } from '../../service/testing/appState.ts'
import { createNetwork } from '../../service/testing/network.ts'
import { createAccounts } from '../accounts.ts'

/**
 * The client stores its session under this key, and `letSessionExpire` finds it on the disk by the
 * same one.
 */
const SESSION = 'sb-test-auth-token'

type Disk = { secure: ReturnType<typeof createMemoryStore>; keyValue: ReturnType<typeof createMemoryStore> }

export type Computer = ReturnType<typeof startComputer>

/**
 * Without a disk the computer starts with empty stores; `restart` hands over the old disk, which
 * is how stored items outlive a `kill`.
 */
export function startComputer(
  service: Pick<Service, 'url' | 'publicKey'>,
  {
    disk = { secure: createMemoryStore(), keyValue: createMemoryStore() },
    isOnline = true,
  }: { disk?: Disk; isOnline?: boolean } = {},
) {
  let isAlive = true
  // Whoever awaits this stops there for good: nothing after the await runs, not even a `finally`,
  // much as when a process ends.
  const never = new Promise<never>(() => {})
  const living =
    <A extends unknown[], R>(call: (...args: A) => Promise<R>) =>
    async (...args: A): Promise<R> => {
      // Asked before the call, so that a dead application begins nothing, and again after it, so
      // that a late result reaches nobody. A write that had begun before `kill` may still land on
      // the disk.
      if (!isAlive) return never
      const result = await call(...args)
      return isAlive ? result : never
    }
  const livingStore = (store: TextStore) => ({
    get: living((key: string) => store.get(key)),
    set: living((key: string, value: string) => store.set(key, value)),
    remove: living((key: string) => store.remove(key)),
  })

  const network = createNetwork()
  // Set before the client exists, so that its very first request meets the chosen state.
  network.setOnline(isOnline)
  const appState = createTestAppState()
  // The client and the accounts share this one wrapped store, so `kill` cuts both off from the
  // disk that the next computer will use.
  const secure = livingStore(disk.secure)
  const backend = withFunctionErrors(
    createClient(service.url, service.publicKey, {
      global: { fetch: living(network.fetch) },
      realtime: { transport: network.Socket },
      auth: {
        storageKey: SESSION,
        storage: { getItem: secure.get, setItem: secure.set, removeItem: secure.remove },
        detectSessionInUrl: false,
      },
    }),
  )
  const environment: Environment = {
    backend,
    secure,
    keyValue: livingStore(disk.keyValue),
    cache: null,
    fetch: network.fetch,
    now: Date.now,
    appState,
    notices: {
      isConversationOpen: () => false,
      activeConversation: () => null,
      messageArrived: async () => {},
      dismiss: () => {},
    },
    deviceName: 'Компьютер',
    language: () => 'ru',
  }
  const foundation = createFoundation(environment)
  const accounts = createAccounts({ environment, foundation })

  /** Ends the application at once, in the middle of whatever is going on. */
  function kill() {
    // Comes first: whatever the steps below set off can then no longer start a read or write
    // through the wrapped stores.
    isAlive = false
    accounts.stop()
    network.close()
    // Not awaited, so `kill` stays synchronous and `restart` can go on at once.
    void backend.auth.stopAutoRefresh()
    void backend.realtime.disconnect()
  }

  return {
    accounts,
    backend,
    foundation,
    network,
    disk,
    kill,
    restart(options: { isOnline?: boolean } = {}) {
      // The old application must be dead before a new one opens the same disk, or two clients
      // would work on one stored session. The network's state isn't carried over: without
      // `isOnline` the new computer is online.
      kill()
      return startComputer(service, { ...options, disk })
    },
    setOnline(next: boolean) {
      network.setOnline(next)
      // Told only after the network is open, since work waiting for this news tries again at once.
      if (next) appState.tell('online')
    },
    user: () => accounts.store.getState().user,
    /** As if the computer had slept for longer than a session lasts. */
    async letSessionExpire() {
      // Goes to the bare disk, because the wrapped store would never answer after a `kill`.
      const stored = await disk.secure.get(SESSION)
      if (!stored) return
      const session = JSON.parse(stored) as { expires_at: number }
      // `expires_at` counts seconds since 1970, so 1 is long past. The other fields stay, which
      // leaves the client what it needs to renew the session.
      await disk.secure.set(SESSION, JSON.stringify({ ...session, expires_at: 1 }))
    },
  }
}
