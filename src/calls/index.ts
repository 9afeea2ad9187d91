export { CallProvider, useCall, useCallPhase, useCalls, type Calls } from './CallProvider.tsx'
export { createCalls } from './calls.ts'
export type * from './types.ts'
