export { formatDeviceLinkCode, isCompleteLinkCode, linkCodeDigits } from './codes.ts'
export { createDeviceLinks, type DeviceLinks } from './deviceLinks.ts'
export { createLinkedDevices, type LinkedDevices } from './linkedDevices.ts'
export type * from './types.ts'
