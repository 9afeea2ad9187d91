export type * from './types.ts'
export { createConversationKeys } from './conversationKeys.ts'
export { createDeviceKeyRepairGate, type DeviceChange } from './repairGate.ts'
