/*
 * Checks that stored bounds are completed and then matched to the right preset.
 */
import { expect, test } from 'vitest'
import { autonomyPresetPermissions, presetOf, withUsualActions } from './presets.ts'

const { advice, autonomous } = autonomyPresetPermissions

// The first row has none of the action keys, so the usual ones fill it; the last differs from
// autonomous in payments alone and falls back to approval.
test.each([
  ['nobody has set', { read: 'auto', write: 'approval' }, 'approval'],
  ['were set to advice', { ...advice, read: 'auto' }, 'advice'],
  ['leave all to the agent', autonomous, 'autonomous'],
  ['allow payments, as no preset does', { ...autonomous, payments: 'approval' }, 'approval'],
] as const)('bounds that %s', (_, stored, preset) => {
  expect(presetOf(withUsualActions(stored))).toBe(preset)
  // Filling in must not overwrite anything that was stored.
  expect(withUsualActions(stored)).toMatchObject(stored)
})
