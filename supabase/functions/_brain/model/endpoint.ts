import { createOpenAICompatible } from '@ai-sdk/openai-compatible'
import type { Platform } from '../../_platform/platform.ts'
import { reachOf } from '../../_platform/reach.ts'

const ANSWER_BYTES = 10_000_000

/** Its owner may be anybody: an answer without end would fill the memory of everybody's service. */
function bounded(response: Response): Response {
  let length = 0
  const counted = new TransformStream<Uint8Array, Uint8Array>({
    transform(part, out) {
      length += part.length
      if (length > ANSWER_BYTES) out.error(new Error('This answer is too long.'))
      else out.enqueue(part)
    },
  })
  return new Response(response.body?.pipeThrough(counted), response)
}

export type Endpoint = { baseUrl: string; modelId: string; apiKey: string }

/** A model at an address that a person named: asked through the checked way out alone. */
export function openEndpoint(platform: Platform, { baseUrl, modelId, apiKey }: Endpoint) {
  const reach = reachOf(platform)
  const endpoint = createOpenAICompatible({
    name: 'own',
    baseURL: baseUrl,
    apiKey,
    fetch: async (address, asked) =>
      bounded(await reach(address instanceof Request ? address.url : address, asked as object)),
  })
  return endpoint(modelId)
}
