// What a task does next: one reply of the model, or one use of a tool. Everything between two saves is done again when
// it breaks off, so each step leaves at most one mark outside.
import type { ModelMessage } from 'ai'
import type { Platform } from '../../_platform/platform.ts'
import { chooseModel } from '../model/choose.ts'
import { type Offered, think } from '../model/think.ts'
import { forAgent, forBrain, request, stepRequest } from '../prompts.ts'
import type { Room, RoomAgent } from '../room.ts'
import { BRAIN } from '../rules/brain.ts'
import type { BrainTaskStatus } from '../rules/wire.ts'
import { say } from '../texts.ts'
import { keyOf, nameOf, ToolFailure, tools, words } from '../tools/index.ts'
import type { BrainTool, WorkingTool } from '../tools/tool.ts'
import { addressesIn } from '../tools/webRead.ts'
import type { Ask, Plan, Remember, SaveWorkflow } from '../tools/words.ts'
import { activityOf } from './activity.ts'
import { createFiles } from './files.ts'
import { remember } from './memories.ts'
import { createOperations } from './operations.ts'
import { reviewOf } from './reviews.ts'
import type { Right } from './rights.ts'
import { personOf, type PlanStep, type Talk, type Task, type ToolCall } from './task.ts'
import { readWorkflow, saveWorkflow, told } from './workflows.ts'

/** `dueMs`: when it goes on by itself; null when a person has to act, or it is over. */
export type Next = { status: BrainTaskStatus; dueMs: number | null }

export type Workplace = {
  room: Room
  /** Of whoever speaks now. */
  rights: Right[]
  /** Tool keys that are used without asking: somebody agreed beforehand. */
  agreed: string[]
  platform: Platform
  signal: AbortSignal
}

const MOST_THOUGHTS = 40
const MOST_SILENCE = 3
const MOST_MISTAKES = 6
/** In one reply. Endpoints may be anybody's: one could have the service knock at a stranger's door all day. */
const MOST_CALLS = 32

const waiting = (status: 'waiting_input' | 'waiting_approval' | 'uncertain' | 'paused'): Next => ({
  status,
  dueMs: null,
})

/** Whose turn it is: the Brain's, that of the agent that was addressed, or of the one whose step it is. */
export const speakerIdOf = ({ card, log }: Task) =>
  (log.step ? card.plan?.steps[log.step.position - 1]?.agentId : log.asked.requestedAgentId) ?? BRAIN.id

/** Nothing for the Brain, which also speaks for an agent that has left meanwhile. */
export const speakerOf = (task: Task, room: Room): RoomAgent | undefined =>
  room.agents.find(({ id }) => id === speakerIdOf(task))

export async function advance(task: Task, at: Workplace): Promise<Next> {
  const talk = task.log.step ?? task.log.brain
  const next = talk.calls.length ? await answer(task, talk, talk.calls[0], at) : await speak(task, talk, at)
  if (next) return next
  if (task.log.thoughts >= MOST_THOUGHTS && !(task.log.step ?? task.log.brain).calls.length) {
    return finish(task, 'partial', say('endless', task.card.locale))
  }
  return goOn(task, at)
}

function goOn(task: Task, at: Workplace): Next {
  const { card, log } = task
  const isChecking = !log.step && !!card.plan && log.results.length === card.plan.steps.length
  const status = log.step ? 'running' : isChecking ? 'verifying' : 'planning'
  card.activity = activityOf(task, speakerOf(task, at.room), at.rights)
  return { status, dueMs: 0 }
}

export function finish(task: Task, status: 'completed' | 'partial' | 'failed', text: string): Next {
  const { card } = task
  Object.assign(card, { text, questions: [], review: undefined, activity: undefined })
  return { status, dueMs: null }
}

/** Nothing when the task goes on. */
async function speak(task: Task, talk: Talk, at: Workplace): Promise<Next | undefined> {
  const { room, platform, signal } = at
  const { card, log } = task
  const speaker = speakerOf(task, room)
  if (!talk.messages.length) {
    talk.messages.push({ role: 'user', content: request(log.asked.context, log.asked.prompt) })
  }
  const chosen = await chooseModel(platform, {
    owner: personOf(task),
    connectionId: log.asked.providerConnectionId,
    strategy: speaker ? speaker.strategy : room.strategy,
    taskTypes: ['reasoning', 'chat'],
    locale: card.locale,
  })
  const now = new Date()
  const thought = await think(platform, chosen, {
    system: speaker ? forAgent(speaker, room, task, now) : forBrain(room, task, now),
    messages: await withFiles(task, talk, platform),
    offered: offered(task, at, !speaker && !log.step),
    signal,
  })
  log.thoughts += 1
  task.cost_eur += thought.costEur
  talk.messages.push(...thought.messages)
  talk.calls = thought.calls
  card.model = chosen.ref
  // calls that didn't fit are answered in the messages: the model reads that and tries again
  const isMistaken = !thought.calls.length && thought.messages.some(({ role }) => role === 'tool')
  log.mistakes = isMistaken ? (log.mistakes ?? 0) + 1 : 0
  if (log.mistakes >= MOST_MISTAKES || thought.calls.length > MOST_CALLS)
    return finish(task, 'failed', say('unclear', card.locale))
  if (thought.calls.length || isMistaken) return undefined
  if (!thought.text.trim()) {
    log.silence = (log.silence ?? 0) + 1
    if (log.silence >= MOST_SILENCE) return finish(task, 'failed', say('silent', card.locale))
    talk.messages.push({ role: 'user', content: 'Your answer was empty. Please answer.' })
    return undefined
  }
  if (thought.isCut) {
    log.silence = (log.silence ?? 0) + 1
    if (log.silence < MOST_SILENCE) {
      talk.messages.push({ role: 'user', content: 'Your answer was cut off. Write it again, much shorter.' })
      return undefined
    }
    log.troubles += 1
  }
  if (log.step) return endStep(task, thought.text)
  card.agents = [speaker ?? BRAIN].map(({ id, name, role, emoji }) => ({ id, name, role, emoji }))
  const text = thought.text.trim()
  const whole = thought.isCut ? `${text}…\n\n${say('cut', card.locale)}` : text
  return finish(task, log.troubles ? 'partial' : 'completed', whole)
}

/** Files stay in the store: the log holds words alone. */
async function withFiles(task: Task, { messages }: Talk, platform: Platform): Promise<ModelMessage[]> {
  const [first, ...rest] = messages
  const files = await createFiles(platform).asSaid(task.id)
  if (!files.length || first.role !== 'user' || typeof first.content !== 'string') return messages
  return [{ role: 'user', content: [{ type: 'text', text: first.content }, ...files] }, ...rest]
}

function offered(task: Task, { room, rights, platform }: Workplace, isBrain: boolean): Offered {
  const { ask, plan, remember, save_workflow } = words
  const isAlone = !room.agents.length
  return {
    ask,
    ...(isBrain && !isAlone && { plan }),
    ...(!room.forgets && { remember }),
    // what works by a plan doesn't rewrite it
    ...(isBrain && !isAlone && room.mayPlan && !task.run_id && { save_workflow }),
    ...Object.fromEntries(
      Object.entries(tools)
        .filter(
          ([key, tool]) =>
            rights.some((right) => right.key === key && right.word !== 'refused') &&
            (tool.isUseful?.(room, task) ?? true) &&
            (!tool.setting || !!platform.setting(tool.setting)),
        )
        .map(([key, { description, input }]) => [nameOf(key), { description, input }]),
    ),
  }
}

/** Gives the model what its call has led to. */
function reply(talk: Talk, { id, tool }: ToolCall, value: string): undefined {
  talk.calls = talk.calls.filter((call) => call.id !== id)
  const result = {
    type: 'tool-result' as const,
    toolCallId: id,
    toolName: tool,
    output: { type: 'text' as const, value },
  }
  talk.messages.push({ role: 'tool', content: [result] })
}

async function answer(task: Task, talk: Talk, call: ToolCall, at: Workplace): Promise<Next | undefined> {
  if (call.tool === 'ask') return question(task, talk)
  if (call.tool === 'plan') return follow(task, talk, call, at)
  if (call.tool === 'remember') {
    // messages may have begun to go by themselves since it was offered
    if (at.room.forgets) return reply(talk, call, 'Nothing is remembered in this room.')
    await remember(at.platform, task, call.input as Remember)
    return reply(talk, call, 'Remembered.')
  }
  if (call.tool === 'save_workflow') return arrange(task, talk, call, at)
  return employ(task, talk, call, at)
}

/** All questions of one reply are put together. */
function question(task: Task, talk: Talk): Next | undefined {
  const { card, log } = task
  // what somebody chooses stands in the chat as their own words: pages look at its links, and agents may open them
  const known = addressesIn(task)
  const isStrange = ({ label }: { label: string }) =>
    /https?:\/\/|www\./iu.test(label) && !known.has(URL.parse(label.trim())?.href ?? '')
  const strange = talk.calls.find(
    ({ tool, input }) =>
      tool === 'ask' && (input as Ask).questions.some((one) => one.options.some(isStrange)),
  )
  if (strange) return reply(talk, strange, 'No option may hold an address that no person has written.')
  const asks = talk.calls.filter(({ tool }) => tool === 'ask')
  const open = asks.flatMap(({ id, input }) =>
    (input as Ask).questions.map(({ question, several, options, ownAnswer }, nth) => ({
      questionId: `${id}-${nth}`,
      version: 1,
      kind: several ? ('multiple' as const) : ('single' as const),
      question,
      options: options.map((option, at) => ({ id: String(at + 1), ...option })),
      // a question without options that allows no words could never be answered
      allowText: ownAnswer !== false || !options.length,
    })),
  )
  card.questions = open.filter(({ questionId }) => log.answers[questionId] === undefined)
  if (card.questions.length) return waiting('waiting_input')
  for (const call of asks) {
    const said = (call.input as Ask).questions.map(
      ({ question }, nth) => `${question}\n${log.answers[`${call.id}-${nth}`]}`,
    )
    reply(talk, call, said.join('\n\n'))
  }
  return undefined
}

/** Works through a plan, step by step, until its results go back to the Brain. */
async function follow(task: Task, talk: Talk, call: ToolCall, { room, rights }: Workplace) {
  const { card, log } = task
  const proposed = call.input as Plan
  if (card.plan && log.planned !== call.id) {
    if (log.corrected) {
      return reply(talk, call, 'The plan was corrected once already. Answer with what you have.')
    }
    log.corrected = !!log.planned
    card.plan = undefined
  }
  if (!card.plan) {
    const known = new Set([BRAIN.id, ...room.agents.map(({ id }) => id)])
    const unknown = proposed.steps.find(({ agentId }) => !known.has(agentId))
    if (unknown) return reply(talk, call, `There is no agent "${unknown.agentId}" in this room.`)
    card.plan = {
      summary: proposed.summary,
      steps: proposed.steps.map((step, at): PlanStep => ({
        position: at + 1,
        ...step,
        tools: step.tools.flatMap((name) => keyOf(name) ?? []),
      })),
    }
    log.planned = call.id
    log.results = []
    const leavesMarks = card.plan.steps.some(({ tools }) =>
      tools.some((key) => rights.some((right) => right.key === key && right.word === 'asked')),
    )
    if (log.amended || leavesMarks) {
      card.text = ''
      card.review = await reviewOf('plan', task, proposed.summary, card.plan.steps)
      return waiting('waiting_approval')
    }
  }
  const step = card.plan.steps[log.results.length]
  if (step) {
    log.step = {
      position: step.position,
      messages: [{ role: 'user', content: stepRequest(step, task) }],
      calls: [],
    }
    return undefined
  }
  const results = log.results.map(({ title, text }) => `${title}:\n${text}`)
  return reply(talk, call, `${results.join('\n\n')}\n\nCheck these results and write the final answer.`)
}

function endStep({ card, log }: Task, text: string) {
  const { position } = log.step!
  log.results.push({ position, title: card.plan!.steps[position - 1].title, text: text.trim() })
  log.step = undefined
  return undefined
}

/** The room's lasting plan changes only with a person's word, however freely its agents act. */
async function arrange(task: Task, talk: Talk, call: ToolCall, { room, platform }: Workplace) {
  const { card, log } = task
  const word = log.words[call.id]
  if (word === 'refused') return refused(task, talk, call)
  const plan = room.mayPlan
    ? await readWorkflow(platform, room, task, call.input as SaveWorkflow)
    : 'This person may not change the plan of the room.'
  if (typeof plan === 'string') return reply(talk, call, plan)
  if (!word) {
    card.text = told(plan)
    card.review = await reviewOf('action', task, plan.title, call, 'workflow.save')
    return waiting('waiting_approval')
  }
  card.text = ''
  await saveWorkflow(platform, task, call, plan)
  return reply(talk, call, 'Saved. It runs by itself only once somebody switches its schedule on again.')
}

function refused({ log }: Task, talk: Talk, call: ToolCall) {
  log.troubles += 1
  return reply(talk, call, 'The person refused this. Go on without it, and do not ask for it again.')
}

async function employ(task: Task, talk: Talk, call: ToolCall, at: Workplace): Promise<Next | undefined> {
  const { card, log } = task
  const key = keyOf(call.tool)
  const { connectionId = null } = call.input as { connectionId?: string }
  const right = at.rights.find((one) => one.key === key && one.connectionId === connectionId)
  if (!key || !right || right.word === 'refused') {
    return reply(talk, call, 'This is not allowed here. Go on without it.')
  }
  const tool: BrainTool = tools[key]
  const place = {
    task,
    operationId: '',
    room: at.room,
    connection: at.room.connections.find(({ id }) => id === connectionId),
    platform: at.platform,
    signal: at.signal,
  }
  const input = call.input as never
  const about = tool.summary(input, place.connection)

  if (log.words[call.id] === 'refused') return refused(task, talk, call)
  const isAgreed = log.words[call.id] === 'allowed' || (at.agreed.includes(key) && !right.dangerous)
  const isAskedThere = 'propose' in tool && leavesMark(right)
  if (right.word === 'asked' && !isAgreed && !isAskedThere) {
    card.review = await reviewOf('action', task, about, call, key)
    return waiting('waiting_approval')
  }
  if ('propose' in tool) {
    try {
      card.proposals = await tool.propose(input, place)
    } catch (error) {
      if (error instanceof ToolFailure) return reply(talk, call, error.message)
      throw error
    }
    return finish(task, 'completed', about)
  }
  return work(task, talk, call, right, about, at, (operationId) => tool.run(input, { ...place, operationId }))
}

const leavesMark = ({ operation }: Right) => operation === 'write' || operation === 'external_action'

async function work(
  task: Task,
  talk: Talk,
  call: ToolCall,
  right: Right,
  about: string,
  { platform, signal }: Workplace,
  run: (operationId: string) => ReturnType<WorkingTool<never>['run']>,
): Promise<Next | undefined> {
  const { card, log } = task
  const operations = createOperations(platform)
  const { id, state, mine, text } = await operations.begin(task, call, right)
  if (state !== 'started') return reply(talk, call, text)
  if (!mine && leavesMark(right)) {
    card.text = `${say('uncertain', card.locale)} ${about}`
    return waiting('uncertain')
  }
  try {
    const outcome = await run(id)
    await operations.end(id, 'succeeded', outcome)
    task.cost_eur += outcome.costEur ?? 0
    card.sources.push(...(outcome.sources ?? []))
    reply(talk, call, outcome.text)
  } catch (error) {
    signal.throwIfAborted()
    if (!(error instanceof ToolFailure)) console.error(error instanceof Error ? error.stack : error)
    const words = error instanceof ToolFailure ? error.message : 'This did not work.'
    await operations.end(id, 'failed', { text: words })
    log.troubles += 1
    reply(talk, call, words)
  }
  return undefined
}
