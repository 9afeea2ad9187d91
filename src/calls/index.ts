export {
  CallProvider,
  useCall,
  useCallHistories,
  useCallPhase,
  useCalls,
  type Calls,
  type LoadCallHistories,
} from './CallProvider.tsx'
export { createCalls } from './calls.ts'
export type * from './types.ts'
