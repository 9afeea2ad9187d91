// One request to the agents of a room, from its first word to its answer. What people wrote is sealed: the database
// keeps state and numbers, the card and the log are open only here.
import type { ModelMessage } from 'ai'
import { Refusal } from '../../_platform/function.ts'
import type { Vault } from '../../_platform/vault.ts'
import type {
  AgentModelRef,
  AgentProposals,
  AssistantContextItem,
  BrainActivity,
  BrainInputRequest,
  BrainReview,
  BrainTaskStatus,
  MessageAgent,
} from '../rules/wire.ts'

export type TaskRow = {
  id: string
  conversation_id: string
  owner_id: string
  request_key: string
  /** Of a scheduled task. */
  run_id: string | null
  status: BrainTaskStatus
  revision: number
  plan_version: number
  budget_eur: number
  cost_eur: number
  card: string | null
  log: string | null
  lease: string | null
  failures: number
  created_at: string
}

export type PlanStep = {
  position: number
  title: string
  objective: string
  agentId: string
  /** Keys of the tools that it may use. */
  tools: string[]
}

/** What a page sees of the task. */
export type Card = {
  locale: string
  /** The answer; before, what the plan or an action is about. */
  text: string
  agents: MessageAgent[]
  model?: AgentModelRef
  activity?: BrainActivity
  plan?: { summary: string; steps: PlanStep[] }
  questions: Omit<BrainInputRequest, 'taskId' | 'taskRevision'>[]
  review?: Omit<BrainReview, 'expired'> & { expiresAt: number; toolKey?: string; summary: string }
  proposals: AgentProposals
  sources: { title: string; url: string }[]
  transcript?: string
}

export type Asked = {
  prompt: string
  context: AssistantContextItem[]
  requestedAgentId?: string
  providerConnectionId?: string
}

export type ToolCall = { id: string; tool: string; input: unknown }
/** A conversation with the model, and the calls of its last reply that still need a result, in their order. */
export type Talk = { messages: ModelMessage[]; calls: ToolCall[] }

/** What the agents know of the task; gone when it ends. */
export type Log = {
  asked: Asked
  /** Another one than its owner, who has steered a run of the room: from then on it works with what is theirs. */
  person?: string
  brain: Talk
  /** The step of the plan at work, as a conversation of its own. */
  step?: Talk & { position: number }
  results: { position: number; title: string; text: string }[]
  /** Replies of the model for this plan. */
  thoughts: number
  /** What a person has decided, by the number of the call. */
  words: Record<string, 'allowed' | 'refused'>
  /** Answers to questions, by the question's number. */
  answers: Record<string, string>
  /** Those of them in people's own words: options are an agent's. */
  typed?: string[]
  /** Steps and actions that failed or were refused. */
  troubles: number
  /** The next plan is asked about in any case: a person has changed what is wanted. */
  amended: boolean
  /** The call that made the plan at work. */
  planned?: string
  /** A plan may be mended once by a better one. */
  corrected?: boolean
  /** Replies without a word, or without an end, so far. */
  silence?: number
  /** Replies in a row that asked for what there isn't. */
  mistakes?: number
}

export type Task = Omit<TaskRow, 'card' | 'log'> & {
  card: Card
  log: Log
  /** Sealed with a key that the service no longer has: nobody can go on with it. */
  isLost?: boolean
}

/** Whose memories, models and rights it works with. */
export const personOf = ({ owner_id, log }: Pick<Task, 'owner_id' | 'log'>) => log.person ?? owner_id

export const emptyCard = (locale: string): Card => ({
  locale,
  text: '',
  agents: [],
  questions: [],
  proposals: {},
  sources: [],
})

/** Material for the model, never a person's word: no address in it may be opened. */
export const saidByAgents = (text: string, sender = 'Talvek Brain'): AssistantContextItem => ({
  role: 'assistant',
  sender,
  text,
})

export const newLog = (asked: Asked): Log => ({
  asked,
  brain: { messages: [], calls: [] },
  results: [],
  thoughts: 0,
  words: {},
  answers: {},
  troubles: 0,
  amended: false,
})

const sealed = async (vault: Vault, value: unknown) => vault.seal(JSON.stringify(value))
export const sealCard = (vault: Vault, card: Card) => sealed(vault, card)
export const sealLog = (vault: Vault, log: Log) => sealed(vault, log)

/** Nothing also for what was sealed with a key that is gone: one old task must not close the list of all. */
async function opened<Value>(vault: Vault, sealed: string | null): Promise<Value | undefined> {
  if (!sealed) return undefined
  const text = await vault.open(sealed).catch((error: unknown) => {
    if (error instanceof Refusal) throw error // no key at all: the operator can still name it
  })
  return text ? (JSON.parse(text) as Value) : undefined
}
export const openCard = (vault: Vault, { card }: Pick<TaskRow, 'card'>) => opened<Card>(vault, card)
export const openLog = (vault: Vault, { log }: Pick<TaskRow, 'log'>) => opened<Log>(vault, log)
