/*
 * Joins the parts of a room's Brain into one flat object by spreading what each factory returns.
 * The overview gets the foundation merged with the room and market methods, the others just the
 * foundation or the environment. If two parts returned the same method name, the one spread later
 * would win.
 */
import type { AiDataEnvironment, AiDataFoundation } from '../foundation/index.ts'
import type { Market } from '../market/index.ts'
import type { Rooms } from '../rooms/index.ts'
import { createBrainCommands } from './commands.ts'
import { createDecidedProposals } from './decided.ts'
import { createDismissedCards } from './dismissed.ts'
import { createBrainOverview } from './overview.ts'
import { createWorkflowRuns } from './runs.ts'
import { createUnheardMessages } from './unheard.ts'
import { createWatching } from './watching.ts'

export const createRoomBrain = (
  environment: AiDataEnvironment,
  foundation: AiDataFoundation,
  rooms: Rooms,
  market: Market,
) => ({
  ...createBrainOverview({ ...foundation, ...rooms, ...market }),
  ...createBrainCommands(foundation),
  ...createWorkflowRuns(foundation),
  ...createWatching(environment),
  ...createDismissedCards(environment),
  ...createDecidedProposals(environment),
  ...createUnheardMessages(environment),
})
