/*
 * Turns an untyped row into a project connection, filling in from the catalogue what the row
 * lacks.
 */
import { CONNECTION_CATALOG } from '../catalogue/index.ts'
import type { ProjectConnection } from '../records/index.ts'
import { isText, oneOf, rowOf, textOf } from './values.ts'

export function projectConnectionFromRow(value: unknown): ProjectConnection | undefined {
  const { id, project_id, connection_type, display_name, status } = rowOf(value) ?? {}
  const service = CONNECTION_CATALOG.find(({ type }) => type === connection_type)
  // Unknown kinds and rows without ids are dropped.
  if (!service || !isText(id) || !isText(project_id)) return undefined
  // The catalogue entry goes first, so the row's values win.
  return {
    ...service,
    id,
    projectId: project_id,
    name: textOf(display_name) ?? service.name,
    status: oneOf(status, ['connected', 'expired']) ?? 'available',
  }
}
