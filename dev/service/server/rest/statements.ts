/*
 * Builds the SQL text for a request to a table or a function. Names pass through `column`, which
 * checks and quotes them, and bodies go in as one JSON literal that Postgres unpacks into typed
 * columns. Reads, and writes that should show their rows, are wrapped so that the rows end up as
 * one JSON text. Nothing is run here; input that doesn't fit throws a `BadRequest`.
 */
import { literal } from '../sql.ts'
import type { Catalog, Routine } from './catalog.ts'
import { BadRequest, column, condition, group, order } from './filters.ts'

// One request becomes one statement that answers one row: `body`, the answer as JSON text, made by Postgres.

export type Demand = {
  method: string
  parameters: URLSearchParams
  /** The request's body as it came: JSON text. */
  body: string
  /** The client asked for exactly one row, and the request is undone unless it is one. */
  single: boolean
  /** Words of the header `Prefer`. */
  prefer: Set<string>
}

/**
 * Parameters with a meaning of their own. `where` takes any other name in the address for a
 * filter.
 */
const words = new Set(['select', 'order', 'limit', 'offset', 'columns', 'on_conflict'])

/** A cast that fails, and with it everything the request did, when there isn't exactly one row. */
export const NOT_ONE_ROW = 'PGRST116'
/**
 * With three rows the text 'PGRST116 3' is cast to int, which fails, and the transaction fails
 * with it. The message quotes that text, and `answer` recognizes it there. No rows fail the same
 * way, with a 0. The casts after `int` just give both branches the type json.
 */
const one = `case count(*) when 1 then json_agg(r) -> 0 else ('${NOT_ONE_ROW} ' || count(*))::int::text::json end`
const collected = (single: boolean) => `${single ? one : `coalesce(json_agg(r), '[]')`}::text as body`

export function tableStatement(table: string, demand: Demand, { primaryKeys }: Catalog): string {
  const { method, parameters, single } = demand
  const target = `public.${column(table)}`
  const shown = columns(parameters.get('select') ?? '*')

  if (method === 'GET' || method === 'HEAD') {
    const sorted = parameters.get('order')
    const rows = [`select ${shown} from ${target}`, where(parameters)]
    if (sorted) rows.push(`order by ${order(sorted).join(', ')}`)
    // These sit inside the subquery, so the aggregate around it sees the chosen page and not the
    // whole table.
    for (const word of ['limit', 'offset']) {
      const count = parameters.get(word)
      if (count !== null) rows.push(`${word} ${whole(word, count)}`)
    }
    return `select ${collected(single)} from (${rows.join(' ')}) r`
  }

  const write = writing(table, target, demand, primaryKeys)
  // A bare write leaves no row, which `answer` turns into 201 for a POST and 204 for the rest.
  if (!demand.prefer.has('return=representation')) return write
  return `with r as (${write} returning ${shown}) select ${collected(single)} from r`
}

function writing(table: string, target: string, demand: Demand, primaryKeys: Catalog['primaryKeys']) {
  const { method, parameters, prefer } = demand
  const filters = where(parameters)
  if (method === 'DELETE' || method === 'PATCH') {
    // `limit` or `order` alone don't count as a filter, since `where` skips them.
    if (!filters) throw new BadRequest('A change of every row of a table is not accepted: add a filter.')
    if (method === 'DELETE') return `delete from ${target} ${filters}`
    const names = keysOf(demand.body)
    // `json_populate_record` reads the values with the table's own column types. A body
    // `{"name":"x"}` sets `name` alone; columns it doesn't mention keep their values.
    const values = `select ${names.map((name) => `s.${name}`).join(', ')} from json_populate_record(null::${target}, ${literal(demand.body)}) s`
    return `update ${target} set (${names.join(', ')}) = (${values}) ${filters}`
  }
  if (method !== 'POST') throw new BadRequest(`The method ${method} is not offered.`)

  const listed = parameters.get('columns')
  // Splitting is exact because a checked name holds neither comma nor space. Without `columns`,
  // the keys of the rows are united: `[{"a":1},{"b":2}]` inserts a and b, and a key that a row
  // lacks goes in as null, not as the column's default.
  const names = listed === null ? keysOf(demand.body) : columns(listed).split(', ')
  const list = demand.body.trimStart().startsWith('[') ? demand.body : `[${demand.body}]`
  const insert = names.length
    ? `insert into ${target} (${names.join(', ')}) select ${names.join(', ')} from json_populate_recordset(null::${target}, ${literal(list)})`
    : `insert into ${target} default values`
  const merge = prefer.has('resolution=merge-duplicates')
  if (!merge && !prefer.has('resolution=ignore-duplicates')) return insert
  // The address may name the columns of the conflict; otherwise the primary key from the catalog
  // decides.
  const key = parameters.get('on_conflict')?.split(',') ?? primaryKeys.get(table) ?? []
  const conflict = `${insert} on conflict (${key.map(column).join(', ')}) do`
  return merge
    ? `${conflict} update set ${names.map((name) => `${name} = excluded.${name}`).join(', ')}`
    : `${conflict} nothing`
}

export function routineStatement(name: string, routine: Routine, { body, single }: Demand): string {
  // `delete` is true just for names that were given, so the filter picks the arguments to pass,
  // and what stays in `given` is unknown to the function. For arguments a and b, a body with a and
  // c passes a and is refused for c. An argument left out falls to the function's default, as the
  // call names its arguments.
  const given = new Set(body ? Object.keys(object(body)) : [])
  const used = routine.arguments.filter(({ name }) => given.delete(name))
  if (given.size) {
    throw Object.assign(new BadRequest(`${name} takes no argument ${[...given].join(', ')}.`), {
      code: 'PGRST202',
    })
  }
  const call = `public.${column(name)}(${used.map(({ name }) => `${column(name)} => a.${column(name)}`).join(', ')})`
  const types = used.map(({ name, type }) => `${column(name)} ${type}`).join(', ')
  // Without arguments, `(select) a` is one row with no columns, so the call still runs once.
  const from = used.length ? `json_to_record(${literal(body)}) as a(${types})` : '(select) a'
  if (routine.answers === 'nothing') return `select ${call} from ${from}`
  // SQL null becomes the JSON text `null`, so a function with a value has a body even then.
  if (routine.answers === 'value')
    return `select coalesce(to_json(${call}), 'null')::text as body from ${from}`
  // Through the subselect r is a row and becomes a JSON object; directly over a function that
  // returns plain values, r is the value itself, and the answer is a flat list.
  const rows = routine.answers === 'rows' ? `(select * from ${call})` : call
  return `select ${collected(single)} from ${from}, lateral ${rows} r`
}

/**
 * A name may come more than once: `a=gt.1&a=lt.5` gives two conditions joined by `and`.
 */
function where(parameters: URLSearchParams) {
  const conditions = [...parameters].flatMap(([name, value]) => {
    if (words.has(name)) return []
    return name === 'or' || name === 'and' ? group(name, value) : condition(name, value)
  })
  return conditions.length ? `where ${conditions.join(' and ')}` : ''
}

function columns(list: string) {
  if (list === '*') return '*'
  return list
    .split(',')
    .map((name) => column(name.replace(/^"(.*)"$/, '$1')))
    .join(', ')
}

/**
 * The text goes into the SQL as it is, so one to nine digits pass, while `-1` and `1e3` don't.
 */
function whole(word: string, count: string) {
  if (!/^\d{1,9}$/.test(count)) throw new BadRequest(`${word} is a whole number.`)
  return count
}

function keysOf(body: string) {
  const value: unknown = json(body)
  const rows = Array.isArray(value) ? value : [value]
  if (!rows.every(isObject)) throw new BadRequest('Rows are JSON objects.')
  return [...new Set(rows.flatMap((row) => Object.keys(row)))].map(column)
}

function object(body: string) {
  const value = json(body)
  if (!isObject(value)) throw new BadRequest('Arguments are one JSON object.')
  return value
}

function json(body: string): unknown {
  try {
    return JSON.parse(body)
  } catch {
    throw new BadRequest('The body is no JSON.')
  }
}

const isObject = (value: unknown): value is object =>
  typeof value === 'object' && value !== null && !Array.isArray(value)
