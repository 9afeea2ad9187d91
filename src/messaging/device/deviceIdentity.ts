import type { TextStore } from '../../service/surroundings.ts'
import { fromBase64, KEY_BYTES, publicKeyOf, randomBytes, ready, toBase64 } from '../crypto/index.ts'

/** This computer's X25519 key pair. Whoever signs in brings their own. */
export type DeviceIdentity = { privateKey: Uint8Array; publicKey: Uint8Array }

/** The public key follows from it: kept beside it, a kill could leave the halves of two pairs. */
const PRIVATE_KEY = 'ruvo.identity.x25519.private.v1'

export type DeviceIdentityStore = ReturnType<typeof createDeviceIdentity>

export function createDeviceIdentity({ secure }: { secure: TextStore }) {
  // Registration, heartbeat and the first key copy all ask at once after a first sign-in. They must get the
  // same pair: a published key whose private half was overwritten could open nothing.
  let known: Promise<DeviceIdentity> | undefined
  let last: Promise<unknown> = Promise.resolve()

  function inTurn<T>(work: () => Promise<T>): Promise<T> {
    const run = last.then(work, work)
    last = run.catch(() => {})
    return run
  }

  function remember(work: () => Promise<DeviceIdentity>): Promise<DeviceIdentity> {
    const current = inTurn(work)
    known = current
    current.catch(() => {
      if (known === current) known = undefined // the next caller tries again
    })
    return current
  }

  async function readOrCreate(): Promise<DeviceIdentity> {
    const stored = await secure.get(PRIVATE_KEY)
    return stored ? pairOf(fromBase64(stored)) : store(randomBytes(KEY_BYTES))
  }

  async function store(privateKey: Uint8Array): Promise<DeviceIdentity> {
    await secure.set(PRIVATE_KEY, toBase64(privateKey))
    return pairOf(privateKey)
  }

  return {
    getOrCreateDeviceIdentity: () => known ?? remember(readOrCreate),

    /** Takes over the identity that a backup or another computer handed in. */
    async setDeviceIdentity({ privateKey }: Pick<DeviceIdentity, 'privateKey'>) {
      if (privateKey.length !== KEY_BYTES) throw new Error('Invalid device private key')
      await remember(() => store(privateKey))
    },

    async clearDeviceIdentity() {
      known = undefined
      await inTurn(() => secure.remove(PRIVATE_KEY))
    },
  }
}

async function pairOf(privateKey: Uint8Array): Promise<DeviceIdentity> {
  await ready()
  return { privateKey, publicKey: publicKeyOf(privateKey) }
}
