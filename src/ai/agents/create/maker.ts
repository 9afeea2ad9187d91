// An agent in the making: eight steps, each kept on this computer, then a check and its publication.
import { createStore } from 'zustand/vanilla'
import type {
  AgentDraft,
  AgentDraftValidation,
  AiPlatformRepository,
  ProviderConnection,
} from '../../data/index.ts'
import { edited, followConnections, newAgentDraft } from './draft.ts'

export const STEPS = 8
export const CHECK_STEP = 6

export type AgentMaker = ReturnType<typeof createAgentMaker>

export type AgentMakerState = {
  step: number
  draft: AgentDraft
  /** Null as long as they aren't known. */
  connections: readonly ProviderConnection[] | null
  /** What the last check said, while one stays with it. */
  checked: AgentDraftValidation | null
  busy: 'saving' | 'checking' | null
}

type Needs = {
  platform: Pick<
    AiPlatformRepository,
    'saveAgentDraft' | 'validateAgentDraft' | 'publishAgentDraft' | 'listProviderConnections'
  >
}

export function createAgentMaker({ platform }: Needs) {
  const store = createStore<AgentMakerState>(() => ({
    step: 1,
    draft: newAgentDraft(),
    connections: null,
    checked: null,
    busy: null,
  }))
  const { getState, setState } = store

  const goTo = (step: number) => setState({ step, checked: null })
  const edit = (change: Partial<AgentDraft>) => setState(({ draft }) => ({ draft: edited(draft, change) }))

  /** A second press does nothing. */
  async function alone(busy: AgentMakerState['busy'], work: () => Promise<void>) {
    if (getState().busy) return
    setState({ busy })
    try {
      await work()
    } finally {
      setState({ busy: null })
    }
  }

  return {
    store,
    goTo,
    edit,

    async readConnections() {
      const connections = await platform.listProviderConnections()
      setState({ connections })
      const { modelStrategy } = getState().draft
      const followed = followConnections(modelStrategy, connections)
      if (followed !== modelStrategy) edit({ modelStrategy: followed })
    },

    check: () =>
      alone('checking', async () => {
        const { draft, step } = getState()
        // it speaks of the draft that was checked, not of one that was changed meanwhile
        const tell = (checked: AgentDraftValidation | null) =>
          getState().draft === draft &&
          setState({
            draft: edited(draft, { testPassed: checked?.valid ?? false }),
            checked: getState().step === step ? checked : null,
          })
        try {
          tell(await platform.validateAgentDraft(draft))
        } catch (error) {
          tell(null)
          throw error
        }
      }),

    next: () =>
      alone('saving', async () => {
        const { draft, step } = getState()
        await platform.saveAgentDraft(draft)
        if (getState().step === step) goTo(step + 1)
      }),

    /** Whether it is published now: it isn't when something was changed since the check. */
    async publish(): Promise<boolean> {
      let isPublished = false
      await alone('saving', async () => {
        try {
          await platform.publishAgentDraft(getState().draft)
          isPublished = true
        } catch (error) {
          if ((error as Error).message !== 'AGENT_CONFIGURATION_INVALID') throw error
        }
      })
      return isPublished
    },
  }
}

export function isStepDone({ step, draft }: AgentMakerState): boolean {
  const { name, description, role, instructions, modelStrategy, testPassed } = draft
  const isFilled = (...texts: string[]) => texts.every((text) => text.trim())
  if (step === 1) return isFilled(name, description)
  if (step === 2) return isFilled(role, instructions)
  if (step === 3 && modelStrategy.mode === 'custom')
    return isFilled(modelStrategy.providerConnectionId, modelStrategy.modelId)
  return step !== CHECK_STEP || testPassed
}
