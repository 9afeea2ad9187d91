import type { ModelMessage } from 'ai'
import { z } from 'zod'
import { Refusal } from '../_platform/function.ts'
import type { Platform } from '../_platform/platform.ts'
import { chooseModel } from './model/choose.ts'
import { ModelFailure, think } from './model/think.ts'
import { CONNECTION_TYPES } from './rules/connections.ts'
import { ROOM_CATEGORIES, type RoomSetupPlan } from './rules/forms.ts'
import { workflowForm } from './tools/workflowForm.ts'
import { MAX_ROOM_SETUP_AGENTS, validateRoomSetup } from './rules/roomSetup.ts'

const TRIES = 3
const DEADLINE_MS = 90_000

const texts = z.array(z.string())
const proposal = z.object({
  category: z.enum(ROOM_CATEGORIES),
  agentIds: texts.min(1).max(MAX_ROOM_SETUP_AGENTS),
  connectionTypes: texts.max(10),
  workflow: workflowForm,
})

type Agent = { id: string; name: string; purpose: string; capabilities: string[] }

/** A team and its plan for a task in somebody's own words, or a refusal: never an invented one. */
export async function planRoom(
  platform: Platform,
  { me, task, categoryHint }: { me: string; task: string; categoryHint: string },
): Promise<RoomSetupPlan> {
  const unavailable = () => new Refusal(503, 'Планировщик комнат сейчас недоступен.')
  const [agents, tools, chosen] = await Promise.all([
    platform.query<Agent>(
      `select id, name, coalesce(purpose, description) as purpose, capabilities from public.ai_agent_templates
      where official and status = 'published' order by id`,
    ),
    platform.query<{ key: string; connection_types: string[] }>(
      'select key, connection_types from private.ai_tools order by key',
    ),
    chooseModel(platform, { owner: me, strategy: null, taskTypes: [], locale: 'ru' }).catch(
      (error: unknown) => {
        throw error instanceof Refusal ? new Refusal(503, error.message) : error
      },
    ),
  ])
  const signal = AbortSignal.any([platform.ending, AbortSignal.timeout(DEADLINE_MS)])
  const known = new Set(agents.map(({ id }) => id))
  const keys = new Set(tools.map(({ key }) => key))
  const system = [
    'You set up a room in which people work with agents. Propose the smallest team that does the task well, its services and a plan, by calling propose_room. Write all texts in the language of the task.',
    `Agents:\n${agents.map(({ id, name, purpose, capabilities }) => `${id}: ${name}. ${purpose} [${capabilities.join(', ')}]`).join('\n')}`,
    `Services: ${CONNECTION_TYPES.join(', ')}. Propose one only when the task can't do without it.`,
    `Tools: ${tools.map(({ key, connection_types: types }) => (types.length ? `${key} (needs ${types.join(' or ')})` : key)).join(', ')}.`,
    'Every agent has a step of its own. The last step is "brain_verify" with an empty agentId; it depends on those that nothing else depends on.',
  ].join('\n\n')
  const messages: ModelMessage[] = [
    { role: 'user', content: `${task}\n\n(Category, perhaps: ${categoryHint})` },
  ]

  for (let attempt = 0; attempt < TRIES; attempt++) {
    const thought = await think(platform, chosen, {
      system,
      messages,
      offered: { propose_room: { description: 'Proposes the room.', input: proposal } },
      mustCall: true,
      signal,
    }).catch((error: unknown) => {
      if (error instanceof ModelFailure || signal.aborted) throw unavailable()
      throw error
    })
    messages.push(...thought.messages)
    const [call] = thought.calls
    if (!call) {
      if (!thought.messages.some(({ role }) => role === 'tool')) {
        messages.push({ role: 'user', content: 'Call propose_room.' })
      }
      continue
    }
    const proposed = call.input as z.infer<typeof proposal>
    const unknownTool = proposed.workflow.steps
      .flatMap(({ toolKeys }) => toolKeys)
      .find((key) => !keys.has(key))
    const plan = unknownTool
      ? undefined
      : validateRoomSetup({ ...proposed, source: 'semantic' }, known, new Set<string>(CONNECTION_TYPES))
    if (plan) return plan
    const value = unknownTool
      ? `There is no tool "${unknownTool}".`
      : 'This does not fit together: check the ids of agents, that each has a step, the keys, that dependsOn names earlier steps, that no list repeats an entry, and that "brain_verify" is there.'
    messages.push({
      role: 'tool',
      content: thought.calls.map(({ id, tool }) => ({
        type: 'tool-result',
        toolCallId: id,
        toolName: tool,
        output: { type: 'text', value },
      })),
    })
  }
  throw unavailable()
}
