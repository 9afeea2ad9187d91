export { createDeviceIdentity, type DeviceIdentityStore } from './deviceIdentity.ts'
export { createThisDevice, type LocalDeviceIdentity, type ThisDevice } from './thisDevice.ts'
export { isRemoteDeviceSignedOutError, RemoteDeviceSignedOutError } from './signedOut.ts'
