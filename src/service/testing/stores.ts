/*
 * Keeps texts in a Map behind the asynchronous `TextStore` methods; `values` is that same map,
 * open to a test directly.
 */
import type { TextStore } from '../surroundings.ts'

/** What a computer keeps between two starts. */
export function createMemoryStore(): TextStore & { values: Map<string, string> } {
  const values = new Map<string, string>()
  return {
    values,
    get: async (key) => values.get(key) ?? null,
    set: async (key, value) => void values.set(key, value),
    remove: async (key) => void values.delete(key),
  }
}
