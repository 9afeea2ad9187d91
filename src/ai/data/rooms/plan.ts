/*
 * Works out the steps a room goes through from its task, its agents and the workflow it may have.
 * Steps of agents still in the room are kept, agents without one get a plain step, and a check is
 * put at the end. Positions and dependencies are rebuilt on the way, so the result holds together
 * after agents come or go.
 */
import { BRAIN } from '../../../../supabase/functions/_brain/rules/brain.ts'
import type { RoomWorkflowStep } from '../../../../supabase/functions/_brain/rules/forms.ts'
import { ROOM_POLICY, VERIFY_STEP } from '../../../../supabase/functions/_brain/rules/roomSetup.ts'
import { OFFICIAL_AGENT_TEMPLATES } from '../catalogue/index.ts'
import type { AiRoomSettings } from '../records/index.ts'

type Plan = NonNullable<AiRoomSettings['workflow']>

/**
 * Stands in for a missing workflow. It has no steps, so every specialist then gets an added one.
 */
const legacyPlan = (task: string): Plan => ({
  title: 'Brain plan required',
  goal: task,
  description:
    'This legacy room has no semantic workflow. Brain must compile one from chat before tools can run.',
  trigger: { type: 'manual' },
  policy: ROOM_POLICY,
  steps: [],
})

/** The plan that a room works by: each of its agents has a step, and the Brain checks the result at the end. */
export function buildRoomBrainPlan({ task, agentTemplateIds, workflow }: AiRoomSettings): Plan {
  const base = workflow ?? legacyPlan(task)
  const specialists = agentTemplateIds.filter((id) => id !== BRAIN.id)
  // The check is taken out here and built anew below, so that it stays last and waits for the
  // right steps.
  const kept = base.steps.filter(({ key, agentId }) => key !== VERIFY_STEP && specialists.includes(agentId))
  const keys = new Set(kept.map(({ key }) => key))
  const idle = specialists.filter((id) => !kept.some(({ agentId }) => agentId === id))
  // Numbers count the added steps only, starting at 1. `keys` grows with each call, which keeps
  // the new keys apart from the kept ones and from each other.
  const added = idle.map((id, at) => addedStep(id, at + 1, task, keys))

  const working = [...kept, ...added]
  const known = new Set(working.map(({ key }) => key))
  // Dependencies on steps that fell away with their agent are removed, as nothing would ever
  // fulfil them.
  const body = working.map((step, position) => ({
    ...step,
    position,
    dependsOn: step.dependsOn.filter((key) => known.has(key)),
  }))
  // The check depends on the steps that no other step waits for. With 'draft', 'edit' after
  // 'draft', and a free 'added_specialist_1', it waits for 'edit' and 'added_specialist_1';
  // 'draft' is covered through 'edit'.
  const needed = new Set(body.flatMap(({ dependsOn }) => dependsOn))
  const check = base.steps.find(({ key }) => key === VERIFY_STEP)
  const verify: RoomWorkflowStep = {
    key: VERIFY_STEP,
    position: body.length,
    title: check?.title ?? 'Talvek Brain verification',
    objective: check?.objective ?? 'Verify the goal, context, order and evidence before answering.',
    agentId: '',
    dependsOn: body.map(({ key }) => key).filter((key) => !needed.has(key)),
    requiredCapabilities: [],
    connectionTypes: [],
    toolKeys: [],
    risk: 'low',
    approval: 'automatic',
    waitingFor: 'none',
  }
  // An empty goal gives way to the task too, and the stored policy is always replaced by
  // ROOM_POLICY.
  return { ...base, goal: base.goal || task, policy: ROOM_POLICY, steps: [...body, verify] }
}

function addedStep(agentId: string, number: number, task: string, keys: Set<string>): RoomWorkflowStep {
  let key = `added_specialist_${number}`
  // If 'added_specialist_1' is taken, the key becomes 'added_specialist_1_next', and so on until
  // it is free.
  while (keys.has(key)) key += '_next'
  keys.add(key)
  const agent = OFFICIAL_AGENT_TEMPLATES.find(({ id }) => id === agentId)
  // The position is a placeholder that the caller overwrites. An agent that isn't in the catalogue
  // gets a numbered title and no capabilities or connections.
  return {
    key,
    position: 0,
    title: agent?.name ?? `Specialist ${number}`,
    objective: `Contribute to the room goal: ${task}`,
    agentId,
    dependsOn: [],
    requiredCapabilities: agent?.capabilities.slice(0, 8) ?? [],
    connectionTypes: agent?.requiredConnectionTypes.slice(0, 6) ?? [],
    toolKeys: [],
    risk: 'low',
    approval: 'inherit',
    waitingFor: 'none',
  }
}
