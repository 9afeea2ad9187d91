import type { BrainTaskStatus } from './wire.ts'

/** Such a task goes on by itself; any other one waits for a person, or is over. */
export const WORKING: readonly BrainTaskStatus[] = [
  'queued',
  'planning',
  'running',
  'verifying',
  'waiting_retry',
  'waiting_external',
]
const OVER: readonly BrainTaskStatus[] = ['completed', 'partial', 'failed', 'cancelled']

export const isWorking = (status: BrainTaskStatus) => WORKING.includes(status)
export const isOver = (status: BrainTaskStatus) => OVER.includes(status)
