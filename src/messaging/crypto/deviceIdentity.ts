import type { TextStore } from '../environment.ts'
import { fromBase64, toBase64 } from './bytes.ts'
import { KEY_BYTES, randomBytes } from './envelopes.ts'
import { publicKeyOf } from './keyWrap.ts'
import { ready } from './sodium.ts'

/** This computer's X25519 key pair; one for all accounts that sign in on it. */
export type DeviceIdentity = { privateKey: Uint8Array; publicKey: Uint8Array }

const PRIVATE_KEY = 'ruvo.identity.x25519.private.v1'
const PUBLIC_KEY = 'ruvo.identity.x25519.public.v1'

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
    const [privateKey, publicKey] = await Promise.all([secure.get(PRIVATE_KEY), secure.get(PUBLIC_KEY)])
    if (!privateKey || !publicKey) return store(randomBytes(KEY_BYTES))
    return { privateKey: fromBase64(privateKey), publicKey: fromBase64(publicKey) }
  }

  async function store(privateKey: Uint8Array): Promise<DeviceIdentity> {
    await ready()
    const identity = { privateKey, publicKey: publicKeyOf(privateKey) }
    await Promise.all([
      secure.set(PRIVATE_KEY, toBase64(identity.privateKey)),
      secure.set(PUBLIC_KEY, toBase64(identity.publicKey)),
    ])
    return identity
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
      await inTurn(() => Promise.all([secure.remove(PRIVATE_KEY), secure.remove(PUBLIC_KEY)]))
    },
  }
}
