import { createAccounts } from '../../accounts/index.ts'
import { createFoundation, createMessenger } from '../../messaging/index.ts'
import type { Services } from '../root/RootLayout.tsx'
import { createPageEnvironment } from './environment.ts'

/** Joins what runs behind the screens, once for the page. */
export function startServices() {
  const environment = createPageEnvironment()
  const foundation = createFoundation(environment)
  return {
    accounts: createAccounts({ environment, foundation }),
    messenger: createMessenger(environment, foundation),
    device: foundation.device,
    hasPendingOutbox: async () => (await foundation.caches.activeLocalCache()?.hasPendingOutbox()) ?? false,
  } satisfies Services
}
