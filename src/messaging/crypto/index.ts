export { isReady, ready } from './sodium.ts'
export { digestOf, fromBase64, fromUtf8, hashText, toBase64, toUtf8 } from './bytes.ts'
export { WrongPlaceError, type MessagePlace, type WrapPlace } from './places.ts'
export {
  createConversationKey,
  decryptBytes,
  decryptMessage,
  decryptTitle,
  encryptBytes,
  encryptMessage,
  encryptTitle,
  TAG_BYTES,
  type SealedBytes,
} from './envelopes.ts'
export { unwrapConversationKey, wrapConversationKey, type WrappedConversationKey } from './keyWrap.ts'
export { createDeviceIdentity, type DeviceIdentity, type DeviceIdentityStore } from './deviceIdentity.ts'
export { createSealer, type Sealer } from './bulk/sealer.ts'
export { startPageWorker } from './bulk/pageWorker.ts'
export type { StartSealingWorker } from './bulk/pool.ts'
