/*
 * Turns the stored text into a workspace with all its fields, keeping those whose outer shape fits
 * and starting the others empty. `isWhole` turns false once something had to be dropped for its
 * shape; the entries inside a map or list are not checked.
 */
import type { LocalAiWorkspace } from '../records/index.ts'

const isMap = (value: unknown) => !!value && typeof value === 'object' && !Array.isArray(value)

/** A computer that has kept nothing yet reads as the empty document, too. */
export function readDocument(text: string | null): { workspace: LocalAiWorkspace; isWhole: boolean } {
  let stored: Record<string, unknown> = {}
  let isWhole = true
  try {
    const parsed: unknown = JSON.parse(text ?? 'null')
    if (isMap(parsed)) stored = parsed as Record<string, unknown>
    else isWhole = parsed === null
  } catch {
    isWhole = false
  }

  function field<Value>(name: keyof LocalAiWorkspace, isRight: (value: unknown) => boolean, empty: Value) {
    // A missing or null field becomes `empty` and still counts as whole, while `projects: 7` gives
    // `[]` and `isWhole` false.
    const value = stored[name] ?? empty
    if (isRight(value)) return value as Value
    isWhole = false
    return empty
  }
  const map = <Value>(name: keyof LocalAiWorkspace) => field<Record<string, Value>>(name, isMap, {})
  const list = <Value>(name: keyof LocalAiWorkspace) => field<Value[]>(name, Array.isArray, [])

  const workspace: LocalAiWorkspace = {
    rooms: map('rooms'),
    drafts: map('drafts'),
    installedListingIds: list('installedListingIds'),
    projects: list('projects'),
    agentStrategies: map('agentStrategies'),
    agentPermissions: map('agentPermissions'),
    installations: map('installations'),
    agentStatuses: map('agentStatuses'),
  }
  return { workspace, isWhole }
}
