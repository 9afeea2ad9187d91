export { storageKeys } from './keys.ts'
export { keyValue, type KeyValue } from './keyValue.ts'
export { desktopBridge, getSecureItem, removeSecureItem, setSecureItem } from './secureItems.ts'
