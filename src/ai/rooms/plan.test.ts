/*
 * Checks that a plan put together from a room's agents alone isn't taken for an agreed one, unless
 * the overview is marked `available`.
 */
import { expect, test } from 'vitest'
import { localBrainOverview } from '../data/roomBrain/localView.ts'
import type { AiRoomSettings } from '../data/index.ts'
import { agreedPlan } from './plan.ts'

test('a room that nobody has planned has no plan, whoever works there', () => {
  const room = { roomId: 'room', task: '', agentTemplateIds: ['ruvo-core-021'] } as unknown as AiRoomSettings
  expect(localBrainOverview(room).workflow).toBeDefined()
  expect(agreedPlan(localBrainOverview(room))).toBeUndefined()
  expect(agreedPlan({ ...localBrainOverview(room), available: true })).toBeDefined()
})
