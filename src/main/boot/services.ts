import { createAccounts } from '../../accounts/index.ts'
import { createFoundation, createMessenger } from '../../messaging/index.ts'
import type { Services } from '../root/RootLayout.tsx'
import { expectFirstPicture, firstPictureDrawn } from '../../lib/work/firstPicture.ts'
import { createPageEnvironment } from './environment.ts'

/** Joins what runs behind the screens, once for the page. */
export function startServices() {
  if (!document.hidden) {
    expectFirstPicture()
    addEventListener('visibilitychange', firstPictureDrawn, { once: true }) // a hidden window draws nothing, but tells of messages
  }
  const environment = createPageEnvironment()
  const foundation = createFoundation(environment)
  return {
    accounts: createAccounts({ environment, foundation }),
    messenger: createMessenger(environment, foundation),
    calls: null,
    device: foundation.device,
    hasPendingOutbox: async () => (await foundation.caches.activeLocalCache()?.hasPendingOutbox()) ?? false,
    drawn: firstPictureDrawn,
  } satisfies Services
}
