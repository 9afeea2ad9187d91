/*
 * Turns one look into a connected database into text for the agent. The optional `table` and
 * `search` pick the kind of inspection, and its result is flattened into one line per table and
 * one per record.
 */
import { z } from 'zod'
import type { DatabaseOverview } from '../rules/services.ts'
import { connectionId, connectionOf, inWords, working } from './tool.ts'

const CHARACTERS = 20_000

export const databaseRead = working({
  description:
    'Looks into a connected database, where it can change nothing: its tables and columns; with `table` its totals; with `search` the rows that hold this value.',
  input: z.object({
    connectionId,
    table: z.string().max(200).optional(),
    search: z.string().max(500).optional(),
  }),
  summary: ({ table, search }) => [table, search].filter(Boolean).join(': '),
  async run({ table, search }, use) {
    const { id } = connectionOf(use)
    // its clients take a moment to load, which most tasks can do without
    const { inspectConnected } = await import('../../_services/databases/connected.ts')
    // `search` wins over `table`: with both, the kind is 'related_records' and the table name goes
    // along; with neither, it is 'table_list'. An empty string chooses like an absent one.
    const overview = await inspectConnected(use.platform, id, {
      kind: search ? 'related_records' : table ? 'table_totals' : 'table_list',
      tableName: table,
      queryText: search,
    }).catch(inWords)
    // The cut falls at the end, so the records, which stand last, are lost first.
    return { text: describe(overview).slice(0, CHARACTERS) }
  },
})

function describe({ database, tables, rows }: DatabaseOverview) {
  // A total of 0 still shows, as "0 in all"; absent columns and an empty list of statuses fall out
  // in the filter.
  const lines = tables.map(({ name, columns, total, statuses }) =>
    [
      name,
      columns && `columns ${columns.join(', ')}`,
      total !== undefined && `${total} ${rows ? 'found' : 'in all'}`,
      statuses?.map(({ status, count }) => `${status} ${count}`).join(', '),
    ]
      .filter(Boolean)
      .join('; '),
  )
  const records = rows?.map((row) => JSON.stringify(Object.fromEntries(row))) ?? []
  return [`Database ${database}`, ...(lines.length ? lines : ['Nothing was found.']), ...records].join('\n')
}
