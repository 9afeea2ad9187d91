import type { Messenger } from '../messaging/index.ts'
import { type Brain, createBrain } from './brain/index.ts'
import {
  type AiDataEnvironment,
  type AiPlatformRepository,
  createAiPlatformRepository,
} from './data/index.ts'

/** What the screens of the AI platform work with, made once for the page. */
export type Ai = {
  platform: AiPlatformRepository
  /** Null without a service: agents work there. */
  brain: Brain | null
}

export type AiEnvironment = AiDataEnvironment & { messenger: Messenger }

export const createAi = (environment: AiEnvironment): Ai => ({
  platform: createAiPlatformRepository(environment),
  brain:
    environment.backend && createBrain({ client: environment.backend, messenger: environment.messenger }),
})
