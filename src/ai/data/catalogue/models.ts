/*
 * Describes the model providers, the models and the video generators, and works out which models a
 * strategy may use. The compact rows become LLM_MODELS, from which the text models are filtered
 * once; strategyModelIds answers from that list or from the ids that the strategy itself names.
 * All of it is computed while the module loads, so each constant has to stand below those it
 * reads. The listings and the publishing of drafts use the result as their supported models.
 */
import type { LlmModel, ModelProvider, ModelStrategy, VideoGeneratorOption } from '../records/index.ts'

/**
 * Names the four flags so that the provider rows stay short. The order of the arguments matters,
 * as all are booleans and a swap would compile: can(true, false, false, false) means vision and
 * nothing else.
 */
const can = (vision: boolean, tools: boolean, browser: boolean, reasoning: boolean) => ({
  supportsVision: vision,
  supportsTools: tools,
  supportsBrowser: browser,
  supportsReasoning: reasoning,
})

/**
 * The ids here are what the first column of the model rows refers to. That column is a plain
 * string, so a misspelt provider isn't caught by the compiler.
 */
export const MODEL_PROVIDERS: readonly ModelProvider[] = [
  { id: 'openai', name: 'OpenAI', ...can(true, true, true, true) },
  { id: 'anthropic', name: 'Anthropic', ...can(true, true, false, true) },
  { id: 'google', name: 'Google', ...can(true, true, false, true) },
  { id: 'deepseek', name: 'DeepSeek', ...can(true, true, false, true) },
  { id: 'minimax', name: 'MiniMax', ...can(true, true, true, true) },
  { id: 'runway', name: 'Runway', ...can(true, false, false, false) },
]

/** Yet to be confirmed by the service. */
const PENDING = 'gpt-6-astra'

// prettier-ignore
const models: [providerId: string, id: string, name: string, capabilities: string, description: string][] = [
  ['openai', 'gpt-6-astra', 'GPT-6 Astra', 'reasoning vision tools code', 'Advanced Brain orchestration. Requires server confirmation before use.'],
  ['openai', 'gpt-5.6-sol', 'GPT-5.6 Sol', 'reasoning vision tools code', 'Highest-quality reasoning, coding and orchestration'],
  ['openai', 'gpt-5.6-terra', 'GPT-5.6 Terra', 'reasoning vision tools code', 'Balanced intelligence, speed and cost'],
  ['openai', 'gpt-5.6-luna', 'GPT-5.6 Luna', 'reasoning vision tools economy', 'Fast high-volume work'],
  ['openai', 'gpt-5.5', 'GPT-5.5', 'reasoning vision tools code', 'Complex professional and tool-heavy work'],
  ['openai', 'gpt-5.4', 'GPT-5.4', 'reasoning vision tools code', 'General professional reasoning and coding'],
  ['openai', 'gpt-5.4-mini', 'GPT-5.4 Mini', 'reasoning vision tools economy', 'Lower-latency agent and coding tasks'],
  ['openai', 'gpt-5.4-nano', 'GPT-5.4 Nano', 'reasoning vision tools economy', 'Simple high-volume tasks at the lowest cost'],
  ['anthropic', 'claude-opus-5', 'Claude Opus 5', 'reasoning vision tools content', 'Most capable Claude model for demanding work'],
  ['anthropic', 'claude-sonnet-5', 'Claude Sonnet 5', 'reasoning vision tools content', 'Strong everyday reasoning, content and tools'],
  ['anthropic', 'claude-fable-5', 'Claude Fable 5', 'reasoning vision tools content', 'Fast current-generation Claude model'],
  ['anthropic', 'claude-haiku-4-5-20251001', 'Claude Haiku 4.5', 'vision tools content economy', 'Fast, economical Claude model'],
  ['anthropic', 'claude-opus-4-8', 'Claude Opus 4.8', 'reasoning vision tools content', 'Previous Opus generation'],
  ['anthropic', 'claude-opus-4-7', 'Claude Opus 4.7', 'reasoning vision tools content', 'Previous Opus generation'],
  ['anthropic', 'claude-opus-4-6', 'Claude Opus 4.6', 'reasoning vision tools content', 'Previous Opus generation'],
  ['anthropic', 'claude-opus-4-5-20251101', 'Claude Opus 4.5', 'reasoning vision tools content', 'Previous Opus generation'],
  ['anthropic', 'claude-sonnet-4-6', 'Claude Sonnet 4.6', 'reasoning vision tools content', 'Previous Sonnet generation'],
  ['anthropic', 'claude-sonnet-4-5-20250929', 'Claude Sonnet 4.5', 'reasoning vision tools content', 'Previous Sonnet generation'],
  ['google', 'gemini-3.7-flash', 'Gemini 3.7 Flash', 'reasoning vision tools analytics', 'Current stable model for agents, coding and analytics'],
  ['google', 'gemini-3.6-flash', 'Gemini 3.6 Flash', 'reasoning vision tools analytics', 'Balanced multimodal agent model'],
  ['google', 'gemini-3.5-flash', 'Gemini 3.5 Flash', 'reasoning vision tools analytics', 'Fast multimodal general work'],
  ['google', 'gemini-3.5-flash-lite', 'Gemini 3.5 Flash-Lite', 'vision tools analytics economy', 'High-throughput economical work'],
  ['google', 'gemini-3.1-flash-lite', 'Gemini 3.1 Flash-Lite', 'vision tools analytics economy', 'Fast economical multimodal work'],
  ['google', 'gemini-3-flash-preview', 'Gemini 3 Flash Preview', 'reasoning vision tools analytics', 'Preview Flash model available to this project'],
  ['google', 'gemini-3.1-flash-lite-preview', 'Gemini 3.1 Flash-Lite Preview', 'vision tools analytics economy', 'Preview economical model available to this project'],
  ['deepseek', 'deepseek-v4-pro', 'DeepSeek V4 Pro', 'reasoning code tools', 'Strong reasoning, coding and database work'],
  ['deepseek', 'deepseek-v4-flash', 'DeepSeek V4 Flash', 'reasoning code economy', 'Fast economical reasoning and code'],
  ['deepseek', 'deepseek-v4-flash-vision-exp', 'DeepSeek V4 Flash Vision', 'reasoning vision code economy', 'Experimental vision-capable DeepSeek model'],
  ['minimax', 'MiniMax-M3', 'MiniMax M3', 'reasoning tools code', 'Latest MiniMax model for agents, reasoning and long context'],
  ['minimax', 'MiniMax-M2.7', 'MiniMax M2.7', 'reasoning tools code', 'Previous MiniMax reasoning model'],
  ['minimax', 'MiniMax-M2.7-highspeed', 'MiniMax M2.7 Highspeed', 'reasoning tools economy', 'Faster M2.7 inference'],
  ['minimax', 'MiniMax-M2.5', 'MiniMax M2.5', 'reasoning tools economy', 'Economical MiniMax reasoning model'],
  ['minimax', 'MiniMax-M2.5-highspeed', 'MiniMax M2.5 Highspeed', 'reasoning tools economy', 'Faster M2.5 inference'],
  ['minimax', 'MiniMax-M2.1', 'MiniMax M2.1', 'reasoning tools economy', 'Earlier MiniMax reasoning model'],
  ['minimax', 'MiniMax-M2.1-highspeed', 'MiniMax M2.1 Highspeed', 'reasoning tools economy', 'Faster M2.1 inference'],
  ['minimax', 'MiniMax-M2', 'MiniMax M2', 'reasoning tools economy', 'Earlier economical MiniMax model'],
  ['runway', 'gemini_omni_flash', 'Gemini Omni Flash', 'video vision content audio', 'Runway-hosted text and image to video with native synchronized audio'],
  ['runway', 'kling3.0_pro', 'Kling 3.0 Pro', 'video vision content audio', 'High-quality text and image to video with optional native audio through Runway Model Router'],
  ['minimax', 'MiniMax-H3', 'MiniMax H3', 'video vision content', 'MiniMax text-to-video and image-to-video generation'],
  ['runway', 'wan3', 'WAN 3.0', 'video vision content audio', 'Runway video generation from 2 to 30 seconds, with image references and native audio'],
]

/** What people choose from while the service can't be asked. */
export const LLM_MODELS: readonly LlmModel[] = models.map(
  ([providerId, id, name, capabilities, description]) => ({
    id,
    providerId,
    name,
    description,
    capabilities: capabilities.split(' '),
    available: id !== PENDING,
    availabilityStatus: id === PENDING ? 'pending' : 'verified',
  }),
)

/**
 * A generator has an id of its own next to the id of its model. For three of them the two are
 * equal, but 'minimax_h3' stands for the model 'MiniMax-H3', so one can't be used in place of the
 * other. Each modelId also has a row among the models above, and the default below has to be one
 * of the ids here.
 */
export const VIDEO_GENERATOR_OPTIONS: readonly VideoGeneratorOption[] = [
  { id: 'gemini_omni_flash', modelId: 'gemini_omni_flash', name: 'Gemini Omni Flash', provider: 'Runway' },
  { id: 'kling3.0_pro', modelId: 'kling3.0_pro', name: 'Kling 3.0 Pro', provider: 'Runway' },
  { id: 'minimax_h3', modelId: 'MiniMax-H3', name: 'MiniMax H3', provider: 'MiniMax' },
  { id: 'wan3', modelId: 'wan3', name: 'WAN 3.0', provider: 'Runway' },
]
/** Makes the films of a room that has chosen nothing else. */
export const DEFAULT_VIDEO_GENERATOR_ID = 'gemini_omni_flash'

/**
 * Compares with the generator's id, letter for letter: 'minimax_h3' is one, while the model id
 * 'MiniMax-H3' is not.
 */
export const isVideoGeneratorId = (id: string): boolean =>
  VIDEO_GENERATOR_OPTIONS.some((option) => option.id === id)

/**
 * Leaves out the pending model and those with the ability 'video': of the 40 rows, one is pending
 * and four make videos, so 35 remain. The abilities are an array here, so includes() looks for the
 * whole word and 'vision' doesn't match. A new video model needs that word in its row, or it would
 * be offered for text work.
 */
const textModelIds = LLM_MODELS.filter(
  ({ available, capabilities }) => available && !capabilities.includes('video'),
).map(({ id }) => id)

/** The models that may work for an agent. */
export function strategyModelIds(strategy: ModelStrategy): string[] {
  // Both modes leave the choice open, so every available text model is possible. The copy lets
  // callers change their list without changing the shared one.
  if (strategy.mode === 'auto' || strategy.mode === 'dynamic') return [...textModelIds]
  // Several kinds of task may go to the same model, which is then named once, in the order of
  // first use: routes to A, B and A give A and B.
  if (strategy.mode === 'routing') return [...new Set(strategy.routes.map(({ modelId }) => modelId))]
  // What remains is 'fixed' and 'custom', each with a single model. The id is given back without a
  // look at the catalogue, so it may be one that LLM_MODELS doesn't have, such as a model behind a
  // person's own connection.
  return [strategy.modelId]
}
