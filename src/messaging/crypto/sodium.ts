import type Sodium from 'libsodium-wrappers-sumo'

type Library = typeof Sodium

let library: Library | undefined
let loading: Promise<void> | undefined

/** Loads the cipher library, once. Everything that seals or opens works only after this. */
export function ready(): Promise<void> {
  loading ??= import('libsodium-wrappers-sumo').then(async ({ default: sodium }) => {
    await sodium.ready
    library = sodium
  })
  return loading
}

export const isReady = () => library !== undefined

export function sodium(): Library {
  if (!library) throw new Error('crypto_not_ready')
  return library
}
