/*
 * Builds an overview of a room's Brain from the room's settings alone, with buildRoomBrainPlan
 * supplying the workflow and fixed values filling what settings don't hold. `available` stays
 * false even when there is a workflow, since it is taken over from `nothing`.
 */
import type { AiRoomSettings, RoomBrainOverview } from '../records/index.ts'
import { buildRoomBrainPlan } from '../rooms/plan.ts'

export const nothing: RoomBrainOverview = { available: false, memories: [], events: [] }

/** What a room's Brain works from, as far as this computer knows it by itself. */
export function localBrainOverview(room: AiRoomSettings | undefined): RoomBrainOverview {
  if (!room) return nothing
  const { title, goal, description, trigger, steps } = buildRoomBrainPlan(room)
  const isScheduled = trigger.type === 'schedule'
  // A tool that several steps name is listed once: ['a', 'b'] and ['b', 'c'] give a, b, c.
  const tools = [...new Set(steps.flatMap(({ toolKeys }) => toolKeys))]
  // A step with an empty agentId, like the closing check, gets no agentTemplateId.
  return {
    ...nothing,
    brain: {
      conversationId: room.roomId,
      displayName: 'Talvek Brain',
      iconKey: 'brain-spark',
      objective: room.task,
      autonomy: room.autonomy,
      status: 'active',
      memoryVersion: 1,
      workflowVersion: 1,
      updatedAt: room.createdAt,
    },
    workflow: {
      id: 'local-room-workflow',
      version: 1,
      title,
      goal,
      description,
      status: 'active',
      compiledFrom: 'room_description',
      createdAt: room.createdAt,
      trigger: {
        ...trigger,
        enabled: isScheduled,
        ...(isScheduled && { authorizedToolKeys: tools }),
      },
      steps: steps.map(({ agentId, ...step }) => ({
        id: `local-${step.key}`,
        ...(agentId && { agentTemplateId: agentId }),
        ...step,
      })),
    },
  }
}
