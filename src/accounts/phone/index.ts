export { createPhoneAuth, type PhoneAuth } from './phoneAuth.ts'
export type * from './types.ts'
