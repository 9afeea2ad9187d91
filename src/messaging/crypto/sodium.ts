import type Sodium from 'libsodium-wrappers-sumo'

import { afterFirstPicture } from '../../lib/work/firstPicture.ts'

type Library = typeof Sodium

let library: Library | undefined
let loading: Promise<void> | undefined

/** Loads the cipher library, once. Everything that seals or opens works only after this. */
export function ready(): Promise<void> {
  loading ??= load()
  return loading
}

async function load() {
  await afterFirstPicture() // it weighs nearly as much as all the rest of a start
  const { default: sodium } = await import('libsodium-wrappers-sumo')
  await sodium.ready
  library = sodium
}

export const isReady = () => library !== undefined

export function sodium(): Library {
  if (!library) throw new Error('crypto_not_ready')
  return library
}
