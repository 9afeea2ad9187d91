export { createCallService, type CallService, type NewSignal } from './callService.ts'
