export type * from './types.ts'
export { createOutbox } from './outbox.ts'
