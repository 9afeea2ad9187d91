/*
 * Reads stored permissions into today's modes, translating older words on the way.
 */
import type { AgentPermissions, PermissionMode } from '../records/index.ts'
import { oneOf, rowOf } from './values.ts'

const MODES: readonly PermissionMode[] = ['auto', 'approval', 'read_only', 'blocked']
/** Words of older agents. */
const OLD_MODES = new Map<unknown, PermissionMode>([
  ['automatic', 'auto'],
  ['confirm', 'approval'],
  ['forbidden', 'blocked'],
])

/**
 * Handed out as a copy, so a change to one agent's permissions doesn't reach the next.
 */
const usual = { read: 'auto', draft: 'auto', write: 'approval', external_action: 'approval' } as const

export function agentPermissionsFromRow(value: unknown): AgentPermissions {
  const row = rowOf(value)
  // An empty object isn't replaced: it stays without permissions.
  if (!row) return { ...usual }
  return Object.fromEntries(
    Object.entries(row).flatMap(([key, word]) => {
      // An unknown word drops its key, with no usual mode put in.
      const mode = OLD_MODES.get(word) ?? oneOf(word, MODES)
      return mode ? [[key, mode]] : []
    }),
  )
}
