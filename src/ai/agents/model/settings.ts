// Which model works for an agent, or for the Brain of a room: what is set, what one changes, and how it is saved.
import { createStore } from 'zustand/vanilla'
import {
  type AiPlatformRepository,
  areSameStrategies,
  type LlmModel,
  type ModelCatalog,
  type ModelStrategy,
  type ProviderConnection,
} from '../../data/index.ts'

/**
 * The cards appear in this order.
 */
export const MODEL_STRATEGY_MODES = ['auto', 'fixed', 'dynamic', 'routing', 'custom'] as const
export type Mode = (typeof MODEL_STRATEGY_MODES)[number]

/**
 * Both shown to the person and saved as they stand: routing mode offers no choice of its own.
 */
const ROUTING_ROUTES = [
  { taskType: 'planning', modelId: 'gpt-5.6-sol' },
  { taskType: 'analytics', modelId: 'gemini-3.7-flash' },
  { taskType: 'content', modelId: 'claude-sonnet-5' },
  { taskType: 'economy', modelId: 'MiniMax-M3' },
] as const
const VIDEO_ROUTING_ROUTES = [
  { taskType: 'multimodalVideo', modelId: 'gemini_omni_flash' },
  { taskType: 'cinematicVideo', modelId: 'kling3.0_pro' },
] as const

/** They make films: other models, and other tasks to choose them for. */
const isVideoAgent = (agentId: string) => ['video-agent', 'ruvo-core-024'].includes(agentId)

export type ModelSettings = ReturnType<typeof createModelSettings>

export type ModelSettingsState = {
  catalog: ModelCatalog | null
  /** Null as long as they couldn't be read. */
  connections: readonly ProviderConnection[] | null
  mode: Mode
  /**
   * Used by the fixed mode, and by custom only if the chosen connection can't be found in the
   * list.
   */
  modelId: string
  connectionId: string
  /** Since it was read or saved. */
  isChanged: boolean
  /**
   * True only after a save was read back and found equal to the current choice; any change clears
   * it.
   */
  isSaved: boolean
  isBusy: boolean
}

type Strategies = 'getAgentModelStrategy' | 'getRoomBrainModelStrategy'
type Savings = 'saveAgentModelStrategy' | 'saveRoomBrainModelStrategy'
type Needs = {
  platform: Pick<AiPlatformRepository, 'getModelCatalog' | 'listProviderConnections' | Strategies | Savings>
  agentId?: string | undefined
  /** For the Brain of this room, in place of an agent. */
  roomId?: string | undefined
}

/**
 * With a roomId, reading and saving go to the room and agentId is not used for them. The agentId
 * alone still decides whether models and routes are those for films.
 */
export function createModelSettings({ platform, agentId = '', roomId }: Needs) {
  // These defaults stand only until the first read has put the stored strategy in their place.
  const store = createStore<ModelSettingsState>(() => ({
    catalog: null,
    connections: null,
    mode: 'auto',
    modelId: 'gpt-5.6-sol',
    connectionId: '',
    isChanged: false,
    isSaved: false,
    isBusy: false,
  }))
  const { getState, setState } = store
  const makesFilms = isVideoAgent(agentId)
  const routes = makesFilms ? VIDEO_ROUTING_ROUTES : ROUTING_ROUTES
  // Splits the catalog in two: an agent that makes films sees only models with the video
  // capability, any other agent only those without it.
  const isOffered = ({ capabilities }: LlmModel) => capabilities.includes('video') === makesFilms

  const stored = () =>
    roomId ? platform.getRoomBrainModelStrategy(roomId) : platform.getAgentModelStrategy(agentId)
  const keep = (strategy: ModelStrategy) =>
    roomId
      ? platform.saveRoomBrainModelStrategy(roomId, strategy)
      : platform.saveAgentModelStrategy(agentId, strategy)

  // Turns a stored strategy into store fields, the counterpart of wanted. Modes that name no
  // single model still preselect the first available one on offer, so a switch to fixed starts
  // from a usable choice; if there is none, modelId stays as it was.
  function chosenIn(strategy: ModelStrategy, { models }: ModelCatalog): Partial<ModelSettingsState> {
    const { mode } = strategy
    if (mode === 'fixed') return { mode, modelId: strategy.modelId }
    if (mode === 'custom')
      return { mode, modelId: strategy.modelId, connectionId: strategy.providerConnectionId }
    const usual = models.find((model) => model.available && isOffered(model))
    return usual ? { mode, modelId: usual.id } : { mode }
  }

  // Builds the strategy to save from the store, with only the fields its mode has. A model picked
  // under fixed is therefore not sent once the mode is auto.
  function wanted(): ModelStrategy {
    const { mode, modelId, connectionId, connections } = getState()
    if (mode === 'fixed') return { mode, modelId }
    if (mode === 'routing') return { mode, routes: routes.map((route) => ({ ...route })) }
    if (mode !== 'custom') return { mode }
    const connection = connections?.find(({ id }) => id === connectionId)
    // The endpoint brings its own model: with "home" chosen and its model "small", "small" is
    // saved whatever modelId says.
    return { mode, providerConnectionId: connectionId, modelId: connection?.modelId ?? modelId }
  }

  // Every choice of the person passes through here, so that read knows to leave it alone and the
  // saved mark goes away.
  const change = (to: Partial<ModelSettingsState>) => setState({ ...to, isChanged: true, isSaved: false })
  const offered = () => getState().catalog?.models.filter(isOffered) ?? []

  return {
    store,
    routes,
    offered,
    chooseMode: (mode: Mode) => change({ mode }),
    chooseModel: (modelId: string) => change({ modelId }),
    chooseConnection: (connectionId: string) => change({ connectionId }),

    /** What somebody has begun to change stays: they may just have been away to add a connection for it. */
    async read() {
      // Catalog and strategy are required, and a failure of either rejects the read. Connections
      // are not: if they fail, the list from before stays, which is null on the first read.
      const [catalog, strategy, connections] = await Promise.all([
        platform.getModelCatalog(),
        stored(),
        platform.listProviderConnections().catch(() => getState().connections),
      ])
      // Looked up after the await, so a choice made while the answers were on their way counts
      // too. During a save the stored strategy may still be the old one, so it isn't taken over
      // either.
      const { isChanged, isBusy } = getState()
      setState({ catalog, connections, ...(!isChanged && !isBusy && chosenIn(strategy, catalog)) })
      // Comes after the stored choice has been put in, so it only fills a gap. It bypasses change,
      // since a default is not something the person has changed.
      if (!getState().connectionId && connections?.length) setState({ connectionId: connections[0].id })
      return catalog
    },

    canSave() {
      const { mode, modelId, connectionId } = getState()
      if (mode === 'custom') return !!connectionId
      // A fixed model must be on offer and available. Before the catalog has arrived nothing is on
      // offer, so fixed can't be saved then; auto, dynamic and routing always can.
      return mode !== 'fixed' || offered().some(({ id, available }) => available && id === modelId)
    },

    /** Only what can be read back counts as saved. */
    async save() {
      // A second call during a save resolves at once without saving anything.
      if (getState().isBusy) return
      setState({ isBusy: true, isSaved: false })
      try {
        // Taken once, before any waiting: the same value is sent, compared with what comes back,
        // and compared with the choice at the end.
        const strategy = wanted()
        await keep(strategy)
        if (!areSameStrategies(await stored(), strategy))
          throw new Error('Сервер вернул другую настройку модели. Изменение не сохранено.')
        const isWhole = areSameStrategies(wanted(), strategy) // or was something chosen meanwhile?
        // If something else was chosen meanwhile, it stays marked as changed and needs a save of
        // its own. A choice changed and changed back counts as saved.
        setState({ isSaved: isWhole, isChanged: !isWhole })
      } finally {
        // Runs after a failure as well, so the button is freed; isChanged is then left as it was
        // and the choice is kept.
        setState({ isBusy: false })
      }
    },
  }
}
