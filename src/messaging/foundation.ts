// What belongs to this computer rather than to one signed-in person. Accounts and messaging share it: two
// makers of a device identity would publish a key whose private half the other one holds.
import { createCacheSessions } from './cache/index.ts'
import { createDeviceIdentity } from './crypto/index.ts'
import { createThisDevice } from './device/index.ts'
import type { Environment } from './environment.ts'
import { createConversationKeys } from './keys/index.ts'

export type Foundation = ReturnType<typeof createFoundation>

export function createFoundation(environment: Environment) {
  const { backend, secure, keyValue, cache, appState, deviceName, language, now } = environment
  const identity = createDeviceIdentity({ secure })
  const platform = cache ? 'desktop' : 'web'
  const device = createThisDevice({
    backend,
    secure,
    identity,
    appState,
    deviceName,
    platform,
    language,
    now,
  })
  const keys = createConversationKeys({ backend, secure, keyValue, device, now })
  const caches = createCacheSessions({ cache, secure, now })
  return { identity, device, keys, caches }
}
