import { type AiDataEnvironment, createAiDataFoundation } from './foundation/index.ts'
import { createProviders } from './models/providers.ts'

/**
 * The one way to the AI platform's data: rooms, projects, agents, models, the market. With a service it is asked and
 * the computer keeps a copy; without one the computer's own document and the built-in catalogues answer.
 */
export type AiPlatformRepository = ReturnType<typeof createAiPlatformRepository>

export function createAiPlatformRepository(environment: AiDataEnvironment) {
  const foundation = createAiDataFoundation(environment)
  return { ...createProviders(foundation) }
}
