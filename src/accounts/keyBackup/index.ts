export { createKeyBackup, type KeyBackup } from './keyBackup.ts'
export { createKeyOwners, type KeyOwners } from './keyOwners.ts'
