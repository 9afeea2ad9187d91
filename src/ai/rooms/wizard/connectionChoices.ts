import { CONNECTION_CATALOG, type ProjectConnection } from '../../data/index.ts'

/** What the task needs, then everything else: of the project, and what it could have besides. */
export function connectionChoices(
  connections: readonly ProjectConnection[],
  projectId: string,
  recommended: readonly string[],
) {
  const known = connections.filter(({ type }) => CONNECTION_CATALOG.some((entry) => entry.type === type))
  const missing = CONNECTION_CATALOG.filter(({ type }) => !known.some((entry) => entry.type === type))
  const all: ProjectConnection[] = [
    ...known,
    ...missing.map((entry) => ({ ...entry, id: entry.type, projectId })),
  ]
  const isRecommended = ({ type }: ProjectConnection) => recommended.includes(type)
  return { recommended: all.filter(isRecommended), others: all.filter((entry) => !isRecommended(entry)) }
}
