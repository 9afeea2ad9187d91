import { type AgentListing, type ModelCatalog, VIDEO_GENERATOR_OPTIONS } from '../../data/index.ts'
import { featuresOf } from './features.ts'

const names: Partial<Record<string, string>> = {
  gemini_omni_flash: 'Gemini Omni Flash',
  'kling3.0_pro': 'Kling 3.0 Pro',
}

/** The models that may work for an agent. Those that nobody can call yet are named only where there are no others. */
export function modelsOf(listing: AgentListing, { models }: Pick<ModelCatalog, 'models'>) {
  const makesFilms = featuresOf(listing) === 'video'
  const generators = makesFilms ? VIDEO_GENERATOR_OPTIONS.map(({ modelId }) => modelId) : []
  const supported = [...new Set([...listing.supportedModelIds, ...generators])].map((id) => {
    const known = models.find((model) => model.id === id)
    return {
      id,
      providerId: known?.providerId ?? (makesFilms ? 'runway' : id.split('-')[0]),
      name: known?.name ?? names[id] ?? id,
      isReady: !!known?.available,
    }
  })
  const ready = supported.filter(({ isReady }) => isReady)
  return { areReady: ready.length > 0, models: ready.length ? ready : supported }
}
