import type { Messenger } from '../messaging/index.ts'
import { createRoomActivity, type RoomActivity } from './activity/roomActivity.ts'
import { type Brain, createBrain } from './brain/index.ts'
import {
  type AiDataEnvironment,
  type AiPlatformRepository,
  createAiPlatformRepository,
} from './data/index.ts'

/** What the screens of the AI platform work with, made once for the page. */
export type Ai = {
  platform: AiPlatformRepository
  activity: RoomActivity
  /** Null without a service: agents work there. */
  brain: Brain | null
}

export type AiEnvironment = AiDataEnvironment & { messenger: Messenger }

export function createAi(environment: AiEnvironment): Ai {
  const { backend, messenger, appState } = environment
  const platform = createAiPlatformRepository(environment)
  return {
    platform,
    activity: createRoomActivity({ platform, messenger, appState }),
    brain: backend && createBrain({ client: backend, messenger }),
  }
}
