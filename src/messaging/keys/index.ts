export type * from './types.ts'
export { createConversationKeys } from './conversationKeys.ts'
export { createDeviceKeyRepairGate } from './repairGate.ts'
