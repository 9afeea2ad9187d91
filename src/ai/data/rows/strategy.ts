/*
 * Reads a stored model strategy into one of the known forms, or into nothing, and compares two
 * strategies by that form. Rebuilding them from known fields drops extras and fixes the order of
 * the fields, without which comparing their JSON would not work.
 */
import type { ModelStrategy } from '../records/index.ts'
import { isText, rowOf } from './values.ts'

export function readModelStrategy(value: unknown): ModelStrategy | undefined {
  const { mode, modelId, providerConnectionId, routes } = rowOf(value) ?? {}
  if (mode === 'auto') return { mode }
  // Both words give one mode, so strategies that differ in this alone count as the same.
  if (mode === 'dynamic' || mode === 'dynamic_routing') return { mode: 'dynamic' }
  if (mode === 'fixed' && isText(modelId)) return { mode, modelId }
  if (mode === 'custom' && isText(modelId) && isText(providerConnectionId))
    return { mode, providerConnectionId, modelId }
  if (mode !== 'routing' || !Array.isArray(routes)) return undefined
  const read = routes.flatMap((route: unknown) => {
    const { taskType, modelId } = rowOf(route) ?? {}
    return isText(taskType) && isText(modelId) ? [{ taskType, modelId }] : []
  })
  // One unreadable route rejects them all: of two routes with one read, 1 is not 2. An empty list
  // passes, as 0 is 0.
  return read.length === routes.length ? { mode, routes: read } : undefined
}

/** Only what a strategy says itself counts, not the order in which a database gives back its fields. */
export const areSameStrategies = (one: ModelStrategy | undefined, other: ModelStrategy | undefined) =>
  JSON.stringify(readModelStrategy(one)) === JSON.stringify(readModelStrategy(other))
