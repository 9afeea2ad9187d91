export type ModelProvider = {
  id: string
  name: string
  logo?: string
  supportsVision: boolean
  supportsTools: boolean
  supportsBrowser: boolean
  supportsReasoning: boolean
}

export type ModelAvailability = 'pending' | 'checking' | 'verified' | 'unavailable'

export type LlmModel = {
  id: string
  providerId: string
  name: string
  description: string
  /** "video" marks those that make films: they are chosen apart from those that write. */
  capabilities: string[]
  available: boolean
  availabilityStatus?: ModelAvailability
}

export type ModelCatalog = {
  providers: ModelProvider[]
  models: LlmModel[]
  updatedAt: string
  source: 'backend' | 'fallback'
}

/** A room keeps the `id`; catalogue and listings know the model by its `modelId`. */
export type VideoGeneratorOption = { id: string; modelId: string; name: string; provider: string }

/** An endpoint of somebody's own. Its key stays with the service. */
export type ProviderConnection = {
  id: string
  displayName: string
  baseUrl: string
  modelId: string
  status: 'connected'
  createdAt: string
  updatedAt: string
}
export type NewProviderConnection = {
  displayName: string
  baseUrl: string
  modelId: string
  apiKey: string
}
