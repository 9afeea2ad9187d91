export { AGENT_CATEGORY_OPTIONS } from '../../../../supabase/functions/_brain/rules/forms.ts'
export { CORE_AGENT_CATALOG_VERSION, OFFICIAL_AGENT_TEMPLATES } from './agents.ts'
export { CONNECTION_CATALOG } from './connections.ts'
export { EMPTY_CREATOR_STATS, makesVideos, MARKETPLACE_CONFIG, OFFICIAL_LISTINGS } from './market.ts'
export {
  DEFAULT_VIDEO_GENERATOR_ID,
  isVideoGeneratorId,
  LLM_MODELS,
  MODEL_PROVIDERS,
  strategyModelIds,
  VIDEO_GENERATOR_OPTIONS,
} from './models.ts'
