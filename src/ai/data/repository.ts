import { createAgents } from './agents/index.ts'
import { type AiDataEnvironment, createAiDataFoundation } from './foundation/index.ts'
import { createMarket } from './market/index.ts'
import { createModels } from './models/index.ts'
import { createProjectData } from './projects/index.ts'
import { createRoomBrain } from './roomBrain/index.ts'
import { createRooms } from './rooms/index.ts'
import { createRoomOverview } from './rooms/overview.ts'

/**
 * The one way to the AI platform's data: rooms, projects, agents, models, the market. With a service it is asked and
 * the computer keeps a copy; without one the computer's own document and the built-in catalogues answer.
 */
export type AiPlatformRepository = ReturnType<typeof createAiPlatformRepository>

export function createAiPlatformRepository(environment: AiDataEnvironment) {
  const foundation = createAiDataFoundation(environment)
  const models = createModels(foundation)
  const agents = createAgents(foundation, models)
  const projects = createProjectData(foundation)
  const rooms = createRooms(foundation, agents, projects)
  const market = createMarket(foundation, agents, rooms)
  return {
    ...models,
    ...agents,
    ...projects,
    ...rooms,
    ...market,
    ...createRoomOverview(foundation, rooms, projects, market),
    ...createRoomBrain(environment, foundation, rooms, market),
  }
}
