import type { DatabaseOverview } from '../../_brain/rules/services.ts'
import { Refusal } from '../../_platform/function.ts'
import type { Database, Engine, Value } from './database.ts'

/** `table_list`: tables and columns; `related_records`: rows that hold a value; anything else: totals. */
export type Inspection = { kind: string; tableName?: string; queryText?: string }

type Column = { name: string; isText: boolean }
type Table = { name: string; from: string; columns: Column[] }

const MOST_COLUMNS = 5_000
const MOST_TABLES = 40
const MOST_ROWS = 20
const MOST_CHARACTERS = 500

// what opens something or somebody is neither shown nor searched
const SECRET =
  /pass(w|phrase|code|_|$)|pwd|secret|token|hash(?!tag)|salt|credential|(api|private|access)_?key|cvv|(^|_)otp(_|$)/i
const BYTES = /blob|binary|bytea|geometry/i
const TEXT = /char|text|enum|USER-DEFINED/i

const dialects = {
  mysql: {
    quote: (name: string) => `\`${name.replaceAll('`', '``')}\``,
    text: (column: string) => `cast(${column} as char)`,
    like: 'like',
    value: () => '?',
    schemas: 't.table_schema = database()',
  },
  postgres: {
    quote: (name: string) => `"${name.replaceAll('"', '""')}"`,
    text: (column: string) => `${column}::text`,
    like: 'ilike',
    value: (nth: number) => `$${nth}`,
    schemas: `t.table_schema not in ('pg_catalog', 'information_schema')`,
  },
} satisfies Record<Engine, object>

/** Names come from the database's own catalogue, and what people look for goes there as a value: never as SQL. */
export async function inspect(
  database: Database,
  { kind, tableName, queryText }: Inspection,
): Promise<DatabaseOverview> {
  const all = await readTables(database)
  const wanted = tableName?.toLowerCase()
  const tables = wanted ? all.filter(({ name }) => name.toLowerCase() === wanted) : all
  if (wanted && !tables.length) throw new Refusal(400, `В базе нет таблицы «${tableName}».`)
  if (kind === 'table_list') {
    return {
      database: database.name,
      tables: tables.map(({ name, columns }) => ({ name, columns: columns.map((column) => column.name) })),
    }
  }
  if (tables.length > MOST_TABLES)
    throw new Refusal(400, 'В базе слишком много таблиц. Назовите одну из них.')
  if (kind === 'related_records' && queryText) return search(database, tables, queryText)
  const counted: DatabaseOverview['tables'] = []
  for (const table of tables) counted.push(await count(database, table))
  return { database: database.name, tables: counted }
}

async function readTables({ engine, read }: Database): Promise<Table[]> {
  const { quote, schemas } = dialects[engine]
  const rows = await read(
    `select t.table_schema, t.table_name, c.column_name, c.data_type
    from information_schema.tables t join information_schema.columns c
      on c.table_schema = t.table_schema and c.table_name = t.table_name
    where t.table_type = 'BASE TABLE' and ${schemas}
    order by t.table_schema, t.table_name, c.ordinal_position limit ${MOST_COLUMNS}`,
  )
  const tables = new Map<string, Table>()
  for (const [schema, table, column, type] of rows as string[][]) {
    const name = engine === 'mysql' || schema === 'public' ? table : `${schema}.${table}`
    const known = tables.get(name) ?? { name, from: `${quote(schema)}.${quote(table)}`, columns: [] }
    tables.set(name, known)
    if (!BYTES.test(type)) known.columns.push({ name: column, isText: TEXT.test(type) })
  }
  return [...tables.values()]
}

async function count({ engine, read }: Database, { name, from, columns }: Table) {
  const { quote, text } = dialects[engine]
  const [[total]] = await read(`select ${text('count(*)')} from ${from}`)
  const status = columns.find((column) => /^(status|state)$/i.test(column.name))
  if (!status) return { name, total: Number(total) }
  const column = quote(status.name)
  const rows = await read(
    `select ${text(column)}, ${text('count(*)')} from ${from} group by ${column} order by count(*) desc limit ${MOST_ROWS}`,
  )
  const statuses = rows.map(([value, count]) => ({ status: value ?? '—', count: Number(count) }))
  return { name, total: Number(total), statuses }
}

/** Texts that contain the value, whatever the case of its letters, and everything else that equals it. */
async function search(
  { engine, name: database, read }: Database,
  tables: Table[],
  wanted: string,
): Promise<DatabaseOverview> {
  const { quote, text, like, value } = dialects[engine]
  const part = `%${wanted.replaceAll(/[!%_]/g, '!$&')}%`
  const found: { table: Table; fields: string[]; total: number; rows: Value[][] }[] = []
  let room = MOST_ROWS
  for (const table of tables) {
    const columns = table.columns.filter((column) => !SECRET.test(column.name))
    if (!columns.length || !room) continue
    const shown = columns.map((column) => text(quote(column.name)))
    const fits = columns.map(({ isText }, at) =>
      isText ? `${shown[at]} ${like} ${value(at + 1)} escape '!'` : `${shown[at]} = ${value(at + 1)}`,
    )
    const where = `from ${table.from} where ${fits.join(' or ')}`
    const values = columns.map(({ isText }) => (isText ? part : wanted))
    const rows = await read(`select ${shown.join(', ')} ${where} limit ${room}`, values)
    if (!rows.length) continue
    const isAll = rows.length < room
    const total = isAll
      ? rows.length
      : Number((await read(`select ${text('count(*)')} ${where}`, values))[0][0])
    found.push({ table, fields: columns.map((column) => column.name), total, rows })
    room -= rows.length
  }
  const isOne = found.length === 1
  return {
    database,
    tables: found.map(({ table, total }) => ({ name: table.name, total })),
    rows: found.flatMap(({ table, fields, rows }) =>
      rows.map((row) =>
        row.map((value, at): [string, Value] => [
          isOne ? fields[at] : `${table.name}.${fields[at]}`,
          value && value.slice(0, MOST_CHARACTERS),
        ]),
      ),
    ),
  }
}
