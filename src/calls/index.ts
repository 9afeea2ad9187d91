export { CallProvider, useCall, useCalls, type Calls } from './CallProvider.tsx'
export type * from './types.ts'
