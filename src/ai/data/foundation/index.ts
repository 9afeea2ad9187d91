import type { SupabaseClient } from '@supabase/supabase-js'
import type { AppState, TextStore } from '../../../service/surroundings.ts'
import { createOverviews } from './overviews.ts'
import { createAskFunction, createWatchRoom } from './service.ts'
import { createAskers } from './workspace.ts'

export type AiDataEnvironment = {
  /** Null in a build without a service: then everything lives on this computer. */
  backend: SupabaseClient | null
  keyValue: TextStore
  /** Slower, and on the disk as soon as it says so: what lies here outlives a computer that dies. */
  secure: TextStore
  appState: AppState
  /** Whoever is signed in at this moment. */
  userId: () => string | null
  now?: () => number
}

/** What all operations on the AI platform's data share. */
export type AiDataFoundation = ReturnType<typeof createAiDataFoundation>

export function createAiDataFoundation(environment: AiDataEnvironment) {
  const { backend, keyValue, userId, now = Date.now } = environment
  return {
    backend,
    /** Each operation begins with it. */
    asker: createAskers({ keyValue, userId: backend ? userId : () => null }),
    askFunction: createAskFunction(backend),
    watchRoom: createWatchRoom(environment),
    overviews: createOverviews({ now }),
    timestamp: () => new Date(now()).toISOString(),
  }
}
