import type { SupabaseClient } from '@supabase/supabase-js'
import type { AiRunRequest, AiRunResult } from '../../../supabase/functions/_brain/rules/wire.ts'
import { statusOf } from '../../service/errors.ts'
import { pause, throwIfCancelled } from './cancelled.ts'
import { modelOf } from './model.ts'
import { brainStatusText, describeRunFailure, isTimeout } from './statusText.ts'

/** The question was closed or asked anew meanwhile; the message is for people. */
export class BrainQuestionChangedError extends Error {}

/** The service understands no speech at all; the message is for people. */
export class AgentsDeafError extends Error {}

/** No way to the agents, or no answer in time: they may never have heard of it, and the same request may go again. */
export class AgentsOutOfReachError extends Error {}

const READ_MS = 12_000
const WORK_MS = 125_000
const RETRY_MS = 1_200
const READS: readonly (string | undefined)[] = ['inspect', 'inspect_tasks', 'poll']
/** A gateway's answers: the service itself may never have heard of the request. */
const GATEWAY = [0, 502, 503, 504]

export type CallAgentRun = ReturnType<typeof createAgentCall>
type Answer = { data: unknown; error: unknown }

/** The one way to the agents of a room. */
export function createAgentCall({ functions }: Pick<SupabaseClient, 'functions'>) {
  async function ask(body: AiRunRequest, locale: string, signal?: AbortSignal): Promise<Answer> {
    throwIfCancelled(signal)
    const deadline = new AbortController()
    const timer = setTimeout(() => deadline.abort(), READS.includes(body.runtimeDecision) ? READ_MS : WORK_MS)
    const stop = signal ? AbortSignal.any([signal, deadline.signal]) : deadline.signal
    const answer = await functions
      .invoke('ai-agent-run', { body: { ...body, imageDeliveryVersion: 1 }, signal: stop })
      .catch((error: unknown) => ({ data: null, error }))
      .finally(() => clearTimeout(timer))
    throwIfCancelled(signal)
    if (deadline.signal.aborted) throw new AgentsOutOfReachError(brainStatusText(locale, 'timeout'))
    return answer
  }

  return async function callAgentRun(
    body: AiRunRequest,
    locale: string,
    signal?: AbortSignal,
  ): Promise<AiRunResult> {
    for (let attempt = 1; ; attempt++) {
      const { data, error } = await ask(body, locale, signal)
      if (!error) return accept(data as Partial<AiRunResult> | null, locale)
      const { message = '', code } = error as { message?: string; code?: string }
      const answered = statusOf(error)
      const status = Number.isInteger(answered) ? (answered as number) : 0
      if (status === 409 && code === 'brain_stale_question') {
        throw new BrainQuestionChangedError(describeRunFailure(message, status, locale))
      }
      const text = describeRunFailure(message, status, locale)
      if (code === 'brain_deaf') throw new AgentsDeafError(text)
      if (!GATEWAY.includes(status)) throw new Error(text)
      if (attempt > 1 || isTimeout(message)) throw new AgentsOutOfReachError(text)
      // the very same request: by its ids the service knows it again
      await pause(RETRY_MS, signal)
    }
  }
}

function accept(reply: Partial<AiRunResult> | null, locale: string): AiRunResult {
  if (!Array.isArray(reply?.agents) || typeof reply.finalAnswer !== 'string') {
    throw new Error(brainStatusText(locale, 'incomplete'))
  }
  const whole = reply as AiRunResult
  return { ...whole, model: modelOf(whole) }
}
