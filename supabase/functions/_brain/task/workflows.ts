import type { Platform } from '../../_platform/platform.ts'
import type { Room } from '../room.ts'
import { CONNECTION_TYPES } from '../rules/connections.ts'
import type { RoomWorkflowPlan } from '../rules/forms.ts'
import { normalizeRoomWorkflow } from '../rules/roomSetup.ts'
import { addressesIn, addressesOf } from '../tools/webRead.ts'
import type { SaveWorkflow } from '../tools/words.ts'
import type { Task, ToolCall } from './task.ts'

const textOf = ({ title, goal, description, steps }: SaveWorkflow) =>
  [title, goal, description, ...steps.flatMap((step) => [step.title, step.objective])].join('\n')

/** As the room would keep it, or what is wrong, in words for the Brain. */
export async function readWorkflow(
  { query }: Pick<Platform, 'query'>,
  room: Room,
  task: Task,
  proposed: SaveWorkflow,
): Promise<RoomWorkflowPlan | string> {
  // its runs take every address in it for a person's, who may well overlook one before agreeing
  const known = [...addressesIn(task), ...addressesOf([room.objective, ...room.plan].join('\n'))]
  const strange = [...addressesOf(textOf(proposed))].find((address) => !known.includes(address))
  if (strange) return `No person has written ${strange}. Leave it out, or ask for the address.`
  const tools = await query<{ key: string; types: string[] }>(
    'select key, connection_types as types from private.ai_tools',
  )
  for (const step of proposed.steps) {
    for (const key of step.toolKeys) {
      const tool = tools.find((known) => known.key === key)
      if (!tool) return `There is no tool "${key}". There are: ${tools.map((known) => known.key).join(', ')}.`
      if (tool.types.length && !tool.types.some((type) => step.connectionTypes.includes(type)))
        return `"${key}" needs one of these among the connectionTypes of its step: ${tool.types.join(', ')}.`
    }
  }
  const agents = new Set(room.agents.map(({ id }) => id))
  const plan = normalizeRoomWorkflow(proposed, agents, new Set<string>(CONNECTION_TYPES))
  return plan?.steps.length === proposed.steps.length
    ? plan
    : 'This does not fit together: each step needs a key of its own and an agent of this room, and "brain_verify" must be there.'
}

/** Every word of it, for whoever has to agree: its runs take them all for a person's. */
export const told = ({ goal, description, steps }: RoomWorkflowPlan) =>
  [
    goal,
    description,
    ...steps.map(({ title, objective }, at) => `${at + 1}. ${title}${objective && `: ${objective}`}`),
  ]
    .filter(Boolean)
    .join('\n')

/** Once for each call, whatever breaks off: the plan and the note of it are written together. */
export async function saveWorkflow(
  { transaction, vault }: Pick<Platform, 'transaction' | 'vault'>,
  task: Task,
  call: ToolCall,
  plan: RoomWorkflowPlan,
) {
  const result = await vault.seal(plan.title)
  await transaction(async (query) => {
    const [isNew] = await query(
      `insert into private.ai_operations (task_id, call_id, plan_version, tool_key, operation, state, result)
      values ($1, $2, $3, 'workflow.save', 'write', 'succeeded', $4) on conflict do nothing returning id`,
      [task.id, call.id, task.plan_version, result],
    )
    if (isNew) {
      await query(`select private.save_room_plan($1, $2, 'brain')`, [
        task.conversation_id,
        JSON.stringify(plan),
      ])
    }
  })
}
