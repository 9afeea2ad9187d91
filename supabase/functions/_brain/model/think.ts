import {
  APICallError,
  generateText,
  type LanguageModel,
  type LanguageModelMiddleware,
  type ModelMessage,
  tool,
  type ToolSet,
  wrapLanguageModel,
} from 'ai'
import type { z } from 'zod'
import { NotPublic } from '../../_platform/locate.ts'
import type { Platform } from '../../_platform/platform.ts'
import type { ToolCall } from '../task/task.ts'
import type { ChosenModel } from './choose.ts'

const DEADLINE_MS = 100_000
/** More than anybody reads in a chat, and less than a message may hold. */
const MOST_CHARACTERS = 32_000
;(globalThis as { AI_SDK_LOG_WARNINGS?: boolean }).AI_SDK_LOG_WARNINGS = false

export type Offered = Record<string, { description: string; input: z.ZodType }>
export type Thought = {
  text: string
  /** It had more to say than it may at once. */
  isCut: boolean
  calls: ToolCall[]
  messages: ModelMessage[]
  costEur: number
}

/** The endpoint didn't answer as it should. `later`: asking again may help; in so many milliseconds if it said so. */
export class ModelFailure extends Error {
  readonly status: number | undefined
  readonly later: boolean
  readonly afterMs: number | undefined
  /** Its address leads into a private network. */
  readonly isPrivate: boolean

  constructor(
    status?: number,
    { afterMs, isPrivate = false }: { afterMs?: number; isPrivate?: boolean } = {},
  ) {
    super(`The model's endpoint answered ${status ?? 'nothing'}.`)
    this.status = status
    // below 400 it was willing, and broke off
    this.later = !isPrivate && (!status || status < 400 || [408, 409, 429].includes(status) || status >= 500)
    this.afterMs = afterMs
    this.isPrivate = isPrivate
  }
}

/**
 * Some endpoints number the calls of every reply from the start, and a number is what people agree to: nothing else may
 * ever come under it. Nine letters and digits are what the strictest of them takes back.
 */
const ownNumbers: LanguageModelMiddleware = {
  specificationVersion: 'v4',
  async wrapGenerate({ doGenerate }) {
    const reply = await doGenerate()
    const content = reply.content.map((part) =>
      part.type === 'tool-call'
        ? { ...part, toolCallId: crypto.randomUUID().replaceAll('-', '').slice(0, 9) }
        : part,
    )
    return { ...reply, content }
  },
}
const numbered = (model: LanguageModel) =>
  typeof model === 'string' ? model : wrapLanguageModel({ model, middleware: ownNumbers })

/** One reply of the model. Its calls are only told: what they lead to is decided elsewhere. */
export async function think(
  { setting }: Pick<Platform, 'setting'>,
  { model }: ChosenModel,
  {
    system,
    messages,
    offered,
    mustCall = false,
    signal,
  }: {
    system: string
    messages: ModelMessage[]
    offered: Offered
    /** Words alone are no answer. */
    mustCall?: boolean
    signal: AbortSignal
  },
): Promise<Thought> {
  const tools: ToolSet = Object.fromEntries(
    Object.entries(offered).map(([name, { description, input }]) => [
      name,
      tool({ description, inputSchema: input }),
    ]),
  )
  try {
    const { text, finishReason, toolCalls, response, usage } = await generateText({
      model: numbered(model),
      instructions: system,
      messages,
      ...(Object.keys(tools).length && { tools }),
      ...(mustCall && { toolChoice: 'required' as const }),
      maxRetries: 0,
      abortSignal: AbortSignal.any([signal, AbortSignal.timeout(DEADLINE_MS)]),
    })
    const isEndless = text.length > MOST_CHARACTERS && !toolCalls.length
    const said = isEndless ? text.slice(0, MOST_CHARACTERS) : text
    return {
      text: said,
      isCut: isEndless || finishReason === 'length',
      // what didn't fit its form is answered already, by the client
      calls: toolCalls.flatMap((call) =>
        call.invalid ? [] : { id: call.toolCallId, tool: call.toolName, input: call.input },
      ),
      messages: isEndless ? [{ role: 'assistant', content: said }] : response.messages,
      costEur: costOf(setting('TALVEK_AI_PRICES'), usage),
    }
  } catch (error) {
    signal.throwIfAborted()
    // its errors hold the whole request, and with it what people wrote: only the status goes on
    if (!APICallError.isInstance(error))
      throw new ModelFailure(undefined, { isPrivate: error instanceof NotPublic })
    throw new ModelFailure(error.statusCode, { afterMs: retryAfter(error.responseHeaders?.['retry-after']) })
  }
}

function retryAfter(header: string | undefined) {
  const seconds = Number(header)
  return header && Number.isFinite(seconds) ? Math.min(seconds, 3600) * 1000 : undefined
}

/** `prices`: euros for a million tokens, "in/out". */
function costOf(prices: string | undefined, usage: { inputTokens?: number; outputTokens?: number }) {
  const [input = 0, output = 0] = (prices ?? '').split('/').map(Number)
  const cost = ((usage.inputTokens ?? 0) * input + (usage.outputTokens ?? 0) * output) / 1_000_000
  return Number.isFinite(cost) ? cost : 0
}
