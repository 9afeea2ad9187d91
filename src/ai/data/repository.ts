import { createAgents } from './agents/index.ts'
import { type AiDataEnvironment, createAiDataFoundation } from './foundation/index.ts'
import { createModels } from './models/index.ts'

/**
 * The one way to the AI platform's data: rooms, projects, agents, models, the market. With a service it is asked and
 * the computer keeps a copy; without one the computer's own document and the built-in catalogues answer.
 */
export type AiPlatformRepository = ReturnType<typeof createAiPlatformRepository>

export function createAiPlatformRepository(environment: AiDataEnvironment) {
  const foundation = createAiDataFoundation(environment)
  const models = createModels(foundation)
  const agents = createAgents(foundation, models)
  return { ...models, ...agents }
}
