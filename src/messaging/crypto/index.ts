export { isReady, ready } from './sodium.ts'
export { digestOf, fromBase64, fromUtf8, hashText, toBase64, toUtf8 } from './bytes.ts'
export { titleName, WrongPlaceError } from './places.ts'
export {
  createConversationKey,
  decryptBytes,
  decryptMessage,
  decryptTitle,
  encryptBytes,
  encryptMessage,
  encryptTitle,
  KEY_BYTES,
  randomBytes,
  TAG_BYTES,
} from './envelopes.ts'
export {
  publicKeyOf,
  unwrapConversationKey,
  wrapConversationKey,
  type WrappedConversationKey,
} from './keyWrap.ts'
export { createSealer, type Sealer } from './bulk/sealer.ts'
export { startPageWorker } from './bulk/pageWorker.ts'
export type { StartSealingWorker } from './bulk/pool.ts'
