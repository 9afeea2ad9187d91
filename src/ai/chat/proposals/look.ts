import type { DatabaseOverview } from '../../../../supabase/functions/_brain/rules/services.ts'
import type { DatabaseInspectionDraft } from '../../../../supabase/functions/_brain/rules/wire.ts'
import { errorText } from '../../../ui/errorText.ts'
import { hapticConfirm } from '../../../ui/index.ts'
import { isUnanswered } from '../../../service/errors.ts'
import { type ProposalRoom, tellResult } from './room.ts'

/** A chat is no place for more; whoever asks about one table gets less. */
const LONGEST = 10_000

/**
 * What an agent wants to show of a connected database. It changes nothing, so nobody is asked: what stands there, or why
 * nobody can see it, is the task's answer. Fails when the service is out of reach, to be tried again.
 */
export const createDatabaseLook =
  (room: Pick<ProposalRoom, 'place' | 'data' | 'messenger' | 'showAlert' | 't'>) =>
  async (taskId: string, draft: DatabaseInspectionDraft): Promise<void> => {
    const { place, data, showAlert, t } = room
    const text = await data.inspectConnectedDatabase(draft).then(
      (overview) => {
        hapticConfirm()
        return describeDatabase(draft.kind, overview, t)
      },
      (error: unknown) => {
        if (isUnanswered(error)) throw error
        const why = errorText(error, t('aiRoom.errorHint'))
        if (place.current()) showAlert(t('aiPlatform.connections.errorTitle'), why)
        return why
      },
    )
    const agent = {
      id: 'ruvo-database',
      name: t('aiPlatform.connections.databaseInspectTitle'),
      role: draft.connectionName,
      emoji: '🗄️',
      model: { kind: 'tool' as const, provider: 'ruvo', id: 'database' },
    }
    await tellResult(room, { taskId, agent, text })
  }

export function describeDatabase(
  kind: string,
  { database, tables, rows = [] }: DatabaseOverview,
  t: ProposalRoom['t'],
): string {
  const isSearch = kind === 'related_records'
  const lines = tables.map(({ name, columns = [], total = 0, statuses = [] }) => {
    if (kind === 'table_list') return columns.length ? `${name} — ${columns.join(', ')}` : name
    const counts = statuses.map(({ status, count }) => `${status}: ${count}`).join(', ')
    return `${name} — ${t('aiPlatform.connections.databaseResultTotal')}: ${total}${counts && `; ${counts}`}`
  })
  const records = isSearch ? rows : []
  const text = [
    `${t('aiPlatform.connections.databaseResultDatabase')}: ${database}`,
    ...lines.map((line) => `- ${line}`),
    ...records.map(
      (row, at) => `${at + 1}. ${row.map(([field, value]) => `${field}: ${value ?? '—'}`).join('; ')}`,
    ),
    ...(tables.length
      ? []
      : ['', t(isSearch ? 'chats.emptySearch' : 'aiPlatform.connections.databaseInspectEmpty')]),
  ]
    // a value with lines of its own could pass for records that aren't there
    .map((line) => line.replaceAll(/\s+/g, ' '))
    .join('\n')
  return text.length > LONGEST ? `${text.slice(0, LONGEST)}…` : text
}
