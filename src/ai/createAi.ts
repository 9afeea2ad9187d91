import {
  type AiDataEnvironment,
  type AiPlatformRepository,
  createAiPlatformRepository,
} from './data/index.ts'

/** What the screens of the AI platform work with, made once for the page. */
export type Ai = { platform: AiPlatformRepository }

export const createAi = (environment: AiDataEnvironment): Ai => ({
  platform: createAiPlatformRepository(environment),
})
