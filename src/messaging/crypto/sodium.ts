import type Sodium from 'libsodium-wrappers-sumo'

type Library = typeof Sodium

let library: Library | undefined
let loading: Promise<void> | undefined
let allowed: PromiseWithResolvers<void> | undefined

/** Loads the cipher library, once. Everything that seals or opens works only after this. */
export function ready(): Promise<void> {
  loading ??= load()
  return loading
}

async function load() {
  await allowed?.promise
  const { default: sodium } = await import('libsodium-wrappers-sumo')
  await sodium.ready
  library = sodium
}

/**
 * It weighs nearly as much as all the rest of a start. A page that can show something without it loads it after that:
 * whoever waits for `ready` goes on waiting until `allowCipher`.
 */
export const holdCipherBack = () => void (allowed ??= Promise.withResolvers())
export const allowCipher = () => allowed?.resolve()

export const isReady = () => library !== undefined

export function sodium(): Library {
  if (!library) throw new Error('crypto_not_ready')
  return library
}
