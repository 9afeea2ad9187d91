/*
 * Offers the agents two ways to look into a connected database, which share one input and one
 * translation of it into an inspection. Reading runs the inspection and returns its result as text
 * for the model; showing only puts the same inspection into a proposal, without querying anything
 * here.
 */
import { z } from 'zod'
import type { DatabaseOverview } from '../rules/services.ts'
import type { RoomConnection } from '../room.ts'
import { connectionId, connectionOf, inRoom, inWords, proposing, working } from './tool.ts'

const CHARACTERS = 20_000

/** Without a table and without a value: which tables there are. */
const look = z.object({
  connectionId,
  table: z.string().max(200).optional(),
  search: z.string().max(500).optional(),
})
type Look = z.infer<typeof look>

/**
 * A search outranks a table: with table 'orders' and search '42' the kind is 'related_records',
 * and the table goes along as `tableName`.
 */
const inspectionOf = ({ table, search }: Look) => ({
  kind: search ? 'related_records' : table ? 'table_totals' : 'table_list',
  tableName: table,
  queryText: search,
})
const summary = ({ table, search }: Look, service?: RoomConnection) =>
  [service?.name, table, search].filter(Boolean).join(' · ')

export const databaseRead = working({
  description:
    'Looks into a connected database, where it can change nothing: its tables and columns; with `table` its totals; with `search` the rows that hold this value. You read what is there and answer.',
  input: look,
  summary,
  async run(input, use) {
    const { id } = connectionOf(use)
    // its clients take a moment to load, which most tasks can do without
    const { inspectConnected } = await import('../../_services/databases/connected.ts')
    const overview = await inspectConnected(use.platform, id, inspectionOf(input)).catch(inWords)
    // Rows stand last in the text, so a cut takes them before the tables.
    return { text: describe(overview).slice(0, CHARACTERS) }
  },
})

export const databaseShow = proposing({
  description:
    'Shows the people of this room what stands in a connected database, word for word, in place of an answer: for those who want to see it themselves. Takes what `database_read` takes. Ends the work on this request.',
  input: look,
  summary,
  propose: (input, use) => ({ databaseAction: { ...inRoom(use), ...inspectionOf(input) } }),
})

/**
 * One line for each table, such as "orders; columns id, status; 12 in all; paid 9, open 3". Absent
 * parts drop out, but a total of 0 stays, as it is compared with undefined.
 */
function describe({ database, tables, rows }: DatabaseOverview) {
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
  // Each row is a list of name and value pairs; if a name occurs twice, the last value wins.
  const records = rows?.map((row) => JSON.stringify(Object.fromEntries(row))) ?? []
  return [`Database ${database}`, ...(lines.length ? lines : ['Nothing was found.']), ...records].join('\n')
}
