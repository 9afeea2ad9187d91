import type { DatabaseOverview } from '../../../../supabase/functions/_brain/rules/services.ts'
import { errorText } from '../../../ui/errorText.ts'
import { hapticConfirm } from '../../../ui/index.ts'
import { createOffer, type Offer } from './offer.ts'
import { type ProposalRoom, tellResult } from './room.ts'

export type DatabaseLook = ReturnType<typeof createDatabaseLook>

/** A look into a connected database. It changes nothing, so nobody is asked: what was seen stands in the chat. */
export function createDatabaseLook(room: ProposalRoom) {
  const { place, data, showAlert, t } = room
  const offers = createOffer('databaseAction', room)
  let isLooking = false

  async function look(offer: Offer<'databaseAction'>) {
    if (isLooking) return
    isLooking = true
    await offers.decide(offer)
    try {
      const overview = await data.inspectConnectedDatabase(offer.draft)
      hapticConfirm()
      await tellResult(room, {
        taskId: offer.taskId,
        agent: {
          id: 'ruvo-database',
          name: t('aiPlatform.connections.databaseInspectTitle'),
          role: t('aiPlatform.connections.databaseInspectHint'),
          emoji: '🗄️',
          model: { kind: 'tool', provider: 'ruvo', id: 'database' },
        },
        text: describeDatabase(offer.draft.kind, overview, t),
      })
    } catch (error) {
      if (place.current())
        showAlert(t('aiPlatform.connections.errorTitle'), errorText(error, t('aiRoom.errorHint')))
    } finally {
      isLooking = false
      next()
    }
  }
  function next() {
    const { offer } = offers.store.getState()
    if (offer) void look(offer)
  }
  offers.store.subscribe(next)

  return { show: offers.show }
}

export function describeDatabase(
  kind: string,
  { database, tables, rows = [] }: DatabaseOverview,
  t: ProposalRoom['t'],
): string {
  const lines = tables.map(({ name, columns = [], total = 0, statuses = [] }) => {
    if (kind === 'table_list') return columns.length ? `${name} — ${columns.join(', ')}` : name
    const counts = statuses.map(({ status, count }) => `${status}: ${count}`).join(', ')
    return `${name} — ${t('aiPlatform.connections.databaseResultTotal')}: ${total}${counts && `; ${counts}`}`
  })
  const records = kind === 'related_records' ? rows : []
  return [
    `${t('aiPlatform.connections.databaseResultDatabase')}: ${database}`,
    ...lines.map((line) => `- ${line}`),
    ...records.map(
      (row, at) => `${at + 1}. ${row.map(([field, value]) => `${field}: ${value ?? '—'}`).join('; ')}`,
    ),
    ...(tables.length ? [] : [t('aiPlatform.connections.databaseInspectEmpty')]),
  ].join('\n')
}
