import { ROOM_CATEGORIES, type RoomSetupPlan, type RoomWorkflowPlan, type RoomWorkflowStep } from './forms.ts'

// A proposal is taken whole or not at all: page and service judge it by the same rules.

export const ROOM_SETUP_VERSION = 3
export const MAX_ROOM_SETUP_AGENTS = 19
export const LEGACY_ROOM_SETUP_MAX_AGENTS = 10
/** The last step, with which the Brain checks what the others have made. */
export const VERIFY_STEP = 'brain_verify'

const MOST_STEPS = 20
const MOST_CONNECTIONS = 10
const KEY = /^[a-z][a-z0-9_-]{0,63}$/
/** What needs no service from outside. */
const INTERNAL = ['ruvo-internal', 'ruvo-room']

const RISKS = ['low', 'medium', 'high'] as const
const APPROVALS = ['automatic', 'confirm', 'inherit', 'forbidden'] as const
const WAITING = ['none', 'user_input', 'event', 'approval', 'connection'] as const

export const ROOM_POLICY: RoomWorkflowPlan['policy'] = {
  autoInstallMissingAgents: true,
  chiefVerification: true,
  maxRevisions: 1,
  riskyActionsRequireApproval: true,
}

type Loose = Record<string, unknown>

const isRecord = (value: unknown): value is Loose =>
  !!value && typeof value === 'object' && !Array.isArray(value)
const listOf = (value: unknown): unknown[] => (Array.isArray(value) ? value : [])
/** Half an emoji at its end would keep the whole plan from being saved. */
const cut = (value: unknown, most: number) =>
  typeof value === 'string'
    ? value
        .trim()
        .slice(0, most)
        .replace(/[\uD800-\uDBFF]$/, '')
    : ''
const oneOf = <T extends string>(value: unknown, values: readonly T[], otherwise: T) =>
  values.find((known) => known === value) ?? otherwise
const texts = (value: unknown, most: number) =>
  [
    ...new Set(listOf(value).filter((text): text is string => typeof text === 'string' && !!text.trim())),
  ].slice(0, most)

export function validateRoomSetup(
  reply: unknown,
  agents: ReadonlySet<string>,
  connections: ReadonlySet<string>,
): RoomSetupPlan | undefined {
  if (!isRecord(reply) || reply['source'] !== 'semantic') return undefined
  const category = ROOM_CATEGORIES.find((known) => known === reply['category'])
  const agentIds = known(reply['agentIds'], agents, MAX_ROOM_SETUP_AGENTS)
  const connectionTypes = known(reply['connectionTypes'], connections, MOST_CONNECTIONS)
  if (!category || !agentIds?.length || !connectionTypes) return undefined
  const workflow = normalizeRoomWorkflow(reply['workflow'], new Set(agentIds), new Set(connectionTypes))
  const proposed = listOf((reply['workflow'] as Loose)?.['steps'])
  if (!workflow || workflow.steps.length !== proposed.length) return undefined
  const works = agentIds.every((id) => workflow.steps.some(({ agentId }) => agentId === id))
  const unchanged = workflow.steps.every((step, at) => {
    const { dependsOn, requiredCapabilities, connectionTypes, toolKeys } = step
    return Object.entries({ dependsOn, requiredCapabilities, connectionTypes, toolKeys }).every(
      ([name, list]) => isSame(list, (proposed[at] as Loose)[name]),
    )
  })
  return works && unchanged
    ? { category, agentIds, connectionTypes, workflow, source: 'semantic' }
    : undefined
}

const isSame = (list: string[], other: unknown) =>
  Array.isArray(other) && other.length === list.length && list.every((entry, at) => entry === other[at])

function known(value: unknown, allowed: ReadonlySet<string>, most: number): string[] | undefined {
  if (!Array.isArray(value) || value.length > most || !value.every((id) => allowed.has(id as string)))
    return undefined
  return [...new Set(value as string[])]
}

export function normalizeRoomWorkflow(
  workflow: unknown,
  agents: ReadonlySet<string>,
  connections: ReadonlySet<string>,
): RoomWorkflowPlan | undefined {
  if (!isRecord(workflow)) return undefined
  const steps: RoomWorkflowStep[] = []
  for (const [position, entry] of listOf(workflow['steps']).slice(0, MOST_STEPS).entries()) {
    const step = isRecord(entry) && stepOf(entry, position, steps, agents, connections)
    if (step) steps.push(step)
  }
  if (!steps.some(({ key }) => key === VERIFY_STEP)) return undefined
  const trigger = isRecord(workflow['trigger']) ? workflow['trigger'] : {}
  const schedule = cut(trigger['schedule'], 160)
  const event = cut(trigger['event'], 160)
  return {
    title: cut(workflow['title'], 160) || 'Room workflow',
    goal: cut(workflow['goal'], 4000),
    description: cut(workflow['description'], 8000),
    trigger: {
      type: oneOf(trigger['type'], ['manual', 'schedule', 'event'], 'manual'),
      ...(schedule && { schedule }),
      ...(event && { event }),
    },
    policy: ROOM_POLICY,
    steps,
  }
}

function stepOf(
  entry: Loose,
  position: number,
  before: RoomWorkflowStep[],
  agents: ReadonlySet<string>,
  connections: ReadonlySet<string>,
): RoomWorkflowStep | undefined {
  const earlier = new Set(before.map(({ key }) => key))
  const key = typeof entry['key'] === 'string' && KEY.test(entry['key']) ? entry['key'] : ''
  const agentId = agents.has(entry['agentId'] as string) ? (entry['agentId'] as string) : ''
  const title = cut(entry['title'], 200)
  if (!key || earlier.has(key) || !title || (!agentId && key !== VERIFY_STEP)) return undefined
  const risk = oneOf(entry['risk'], RISKS, 'low')
  return {
    key,
    position,
    title,
    objective: cut(entry['objective'], 4000),
    agentId,
    dependsOn: texts(entry['dependsOn'], MAX_ROOM_SETUP_AGENTS).filter((one) => earlier.has(one)),
    requiredCapabilities: texts(entry['requiredCapabilities'], 20),
    connectionTypes: texts(entry['connectionTypes'], 12).filter(
      (type) => connections.has(type) || INTERNAL.includes(type),
    ),
    toolKeys: texts(entry['toolKeys'], 20),
    risk,
    approval: risk === 'high' ? 'confirm' : oneOf(entry['approval'], APPROVALS, 'inherit'),
    waitingFor: oneOf(entry['waitingFor'], WAITING, 'none'),
  }
}
