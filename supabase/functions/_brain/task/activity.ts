import type { RoomAgent } from '../room.ts'
import { BRAIN } from '../rules/brain.ts'
import type { BrainActivity } from '../rules/wire.ts'
import { keyOf } from '../tools/index.ts'
import type { Right } from './rights.ts'
import type { Task } from './task.ts'

/** What a page tells of the step that comes next. */
export function activityOf(
  { card, log }: Task,
  speaker: RoomAgent | undefined,
  rights: Right[],
): BrainActivity {
  const { id, name } = speaker ?? BRAIN
  const step = log.step && card.plan?.steps[log.step.position - 1]
  const [call] = (log.step ?? log.brain).calls
  const right = call && rights.find(({ key }) => key === keyOf(call.tool))
  return {
    phase: right ? 'tool' : step ? 'consulting' : 'thinking',
    agents: [{ id, name }],
    ...(step && { step: { position: step.position, title: step.title } }),
    ...(right && { tool: { key: right.key, operation: right.operation, connectionType: 'ruvo-internal' } }),
  }
}
