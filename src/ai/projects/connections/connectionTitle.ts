import type { Translate } from '../../../i18n/index.ts'
import type { ProjectConnection } from '../../data/index.ts'
import { localizedConnectionName } from '../../kit/index.ts'

const BETWEEN = ' · '

/** Stored names are the service's and, after a dot, the one that somebody gave. The first is shown in one's language. */
export function connectionTitle(t: Translate, { type, name, status }: ProjectConnection): string {
  const service = localizedConnectionName(t, type, name)
  const at = status === 'available' ? -1 : name.indexOf(BETWEEN)
  const given = at < 0 ? '' : name.slice(at + BETWEEN.length).trim()
  return given ? service + BETWEEN + given : service
}
