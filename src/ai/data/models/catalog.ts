/*
 * Reads providers and models from the database and turns them into a catalog, or hands out the
 * built-in one. The choice is made for the catalog as a whole: stored providers are not combined
 * with built-in models. A failed query, a missing backend and an empty half all lead to the same
 * fallback, and `source` tells the caller which catalog it got.
 */
import { answer } from '../../../service/requests.ts'
import { LLM_MODELS, MODEL_PROVIDERS } from '../catalogue/index.ts'
import type { AiDataFoundation } from '../foundation/index.ts'
import type { LlmModel, ModelCatalog, ModelProvider } from '../records/index.ts'
import { isText, oneOf, rowOf, textOf, textsOf } from '../rows/index.ts'

/**
 * 'verified' is absent on purpose of the lookup in `modelFromRow`: whatever is not found here, a
 * missing status included, is read as 'verified'.
 */
const NOT_VERIFIED = ['pending', 'checking', 'unavailable'] as const

/** The models that people choose from. */
export function createModelCatalog({ backend, timestamp }: AiDataFoundation) {
  // Undefined means "use what is built in"; a failed query rejects instead, and `getModelCatalog`
  // turns that into undefined too.
  async function read() {
    if (!backend) return undefined
    const [providers, models] = await Promise.all([
      answer<unknown[]>(
        backend
          .from('ai_model_providers')
          .select('id,name,logo_url,supports_vision,supports_tools,supports_browser,supports_reasoning')
          .eq('enabled', true)
          .order('sort_order'),
      ),
      answer<unknown[]>(
        backend
          .from('llm_models')
          .select('id,provider_id,name,description,capabilities,available,availability_status')
          .order('sort_order'),
      ),
    ])
    const catalog = { providers: providers.flatMap(providerFromRow), models: models.flatMap(modelFromRow) }
    // Checked after unusable rows are dropped: five providers and no readable model give
    // undefined, not half a catalog.
    return catalog.providers.length && catalog.models.length ? catalog : undefined
  }

  return {
    /** Never fails: what is built in stands in for the service. */
    async getModelCatalog(): Promise<ModelCatalog> {
      const catalog = await read().catch(() => undefined)
      if (catalog) return { ...catalog, updatedAt: timestamp(), source: 'backend' }
      // The arrays are new, so a caller that adds to them leaves the built-in constants as they
      // were.
      return {
        providers: [...MODEL_PROVIDERS],
        // which of them a service can call, only the service knows
        models: LLM_MODELS.map((model) =>
          backend ? { ...model, available: false, availabilityStatus: 'pending' } : model,
        ),
        updatedAt: timestamp(),
        source: 'fallback',
      }
    },
  }
}

/**
 * Gives an array of one or none, so that `flatMap` drops rows without an id or a name. A feature
 * counts as supported only when its column is exactly true; null or a missing column means no.
 */
function providerFromRow(value: unknown): ModelProvider[] {
  const row = rowOf(value) ?? {}
  const { id, name } = row
  if (!isText(id) || !isText(name)) return []
  return [
    {
      id,
      name,
      logo: textOf(row['logo_url']),
      supportsVision: row['supports_vision'] === true,
      supportsTools: row['supports_tools'] === true,
      supportsBrowser: row['supports_browser'] === true,
      supportsReasoning: row['supports_reasoning'] === true,
    },
  ]
}

function modelFromRow(value: unknown): LlmModel[] {
  const { id, provider_id, name, description, capabilities, available, availability_status } =
    rowOf(value) ?? {}
  if (!isText(id) || !isText(provider_id) || !isText(name)) return []
  // Here a missing value means yes, unlike the provider's features: `available` null with status
  // 'checking' gives an available model that is still being checked.
  return [
    {
      id,
      providerId: provider_id,
      name,
      description: textOf(description) ?? '',
      capabilities: textsOf(capabilities) ?? [],
      available: available !== false,
      availabilityStatus: oneOf(availability_status, NOT_VERIFIED) ?? 'verified',
    },
  ]
}
