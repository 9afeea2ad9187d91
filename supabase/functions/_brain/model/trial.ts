import { z } from 'zod'
import type { Platform } from '../../_platform/platform.ts'
import type { ChosenModel } from './choose.ts'
import { think } from './think.ts'

const DEADLINE_MS = 30_000

/** Asks for one short answer through a tool, as agents will. Fails as `ModelFailure`. */
export const tryModel = (platform: Platform, chosen: ChosenModel) =>
  think(platform, chosen, {
    system: 'This is a test of the connection.',
    messages: [{ role: 'user', content: 'Call the tool "ready" with the word "yes".' }],
    offered: { ready: { description: 'Says that you are there.', input: z.object({ word: z.string() }) } },
    signal: AbortSignal.any([platform.ending, AbortSignal.timeout(DEADLINE_MS)]),
  })
