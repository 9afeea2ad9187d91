/*
 * Joins the service and the histories, so that whoever opens them passes a client and surroundings
 * and never a service of their own.
 */
import { createCallHistories } from './histories.ts'
import { createCallHistoryService } from './historyService.ts'

export type { CallHistories } from './histories.ts'

type Needs = Parameters<typeof createCallHistoryService>[0] &
  Omit<Parameters<typeof createCallHistories>[0], 'service'>

export const openCallHistories = ({ client, appState, ...rest }: Needs) =>
  createCallHistories({ service: createCallHistoryService({ client, appState }), ...rest })
