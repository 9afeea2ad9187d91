import { createOpenAICompatible } from '@ai-sdk/openai-compatible'
import type { Platform } from '../../_platform/platform.ts'
import { reachOf } from '../../_platform/reach.ts'

export type Endpoint = { baseUrl: string; modelId: string; apiKey: string }

/** A model at an address that a person named: asked through the checked way out alone. */
export function openEndpoint(platform: Platform, { baseUrl, modelId, apiKey }: Endpoint) {
  const reach = reachOf(platform)
  const endpoint = createOpenAICompatible({
    name: 'own',
    baseURL: baseUrl,
    apiKey,
    fetch: (address, asked) => reach(address instanceof Request ? address.url : address, asked as object),
  })
  return endpoint(modelId)
}
