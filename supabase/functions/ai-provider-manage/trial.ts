import { z } from 'zod'
import { type Endpoint, openEndpoint } from '../_brain/model/endpoint.ts'
import { ModelFailure, think } from '../_brain/model/think.ts'
import { Refusal } from '../_platform/function.ts'
import type { Platform } from '../_platform/platform.ts'

const DEADLINE_MS = 30_000

/** Asks for one short answer through a tool, as agents will. Refuses in codes that the page has sentences for. */
export async function tryEndpoint(platform: Platform, endpoint: Endpoint): Promise<void> {
  const ref = { kind: 'llm' as const, provider: 'own', id: endpoint.modelId }
  const chosen = { model: openEndpoint(platform, endpoint), ref }
  try {
    await think(platform, chosen, {
      system: 'This is a test of the connection.',
      messages: [{ role: 'user', content: 'Call the tool "ready" with the word "yes".' }],
      offered: { ready: { description: 'Says that you are there.', input: z.object({ word: z.string() }) } },
      signal: AbortSignal.any([platform.ending, AbortSignal.timeout(DEADLINE_MS)]),
    })
  } catch (error) {
    const { status, isPrivate } = error instanceof ModelFailure ? error : {}
    throw new Refusal(
      400,
      isPrivate
        ? 'PROVIDER_URL_PRIVATE'
        : status === 404
          ? 'PROVIDER_MODEL_NOT_FOUND'
          : `PROVIDER_REJECTED_${status ?? 'SILENT'}`,
    )
  }
}
