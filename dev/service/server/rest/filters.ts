import { identifier, literal } from '../sql.ts'

// Filters as the public client writes them into an address, turned into SQL conditions. Values become literals
// without a type, so that Postgres itself reads them as whatever the column is.

export class BadRequest extends Error {
  readonly code = 'PGRST100'
}

export function column(name: string) {
  if (!/^[a-z_][a-z0-9_]*$/i.test(name)) throw new BadRequest(`This is no column name: ${name}`)
  return identifier(name)
}

const operators: Record<string, string> = { eq: '=', neq: '<>', gt: '>', gte: '>=', lt: '<', lte: '<=' }
const DEEPEST = 10
const constants = new Set(['null', 'true', 'false', 'unknown'])

/** `condition('handle', 'eq.anna')`: one column against an operator and its value. */
export function condition(name: string, test: string): string {
  const dot = test.indexOf('.')
  const word = dot < 0 ? test : test.slice(0, dot)
  const value = test.slice(dot + 1)
  if (dot < 0) throw new BadRequest(`The filter on ${name} has no value.`)
  if (word === 'not' && !value.startsWith('not.')) return `not (${condition(name, value)})`
  if (operators[word]) return `${column(name)} ${operators[word]} ${literal(value)}`
  if (word === 'is' && constants.has(value)) return `${column(name)} is ${value}`
  if (word === 'in' && value.startsWith('(') && value.endsWith(')')) {
    const list = split(value.slice(1, -1)).map((item) => literal(unquote(item)))
    return list.length ? `${column(name)} in (${list.join(', ')})` : 'false'
  }
  throw new BadRequest(`The filter ${word} on ${name} is not offered.`)
}

/** `group('or', '(a.lt.1,and(a.eq.1,b.lt.2))')`: conditions joined by a word, in brackets. */
export function group(word: 'or' | 'and', list: string, depth = 0): string {
  if (!list.startsWith('(') || !list.endsWith(')') || depth > DEEPEST)
    throw new BadRequest(`The group "${word}" needs brackets, and not too many.`)
  const parts = split(list.slice(1, -1)).map((part) => {
    const nested = /^(not\.)?(or|and)(\(.*)$/s.exec(part)
    if (nested) return `${nested[1] ? 'not ' : ''}${group(nested[2] as 'or' | 'and', nested[3], depth + 1)}`
    const dot = part.indexOf('.')
    return condition(part.slice(0, dot), unquote(part.slice(dot + 1)))
  })
  if (!parts.length) throw new BadRequest(`The group "${word}" is empty.`)
  const joined = `(${parts.join(` ${word} `)})`
  const bound = word === 'or' && cursorBound(list)
  return bound ? `(${bound} and ${joined})` : joined
}

/**
 * Pages read on "after this time, or at it with a later id". The index only starts there when the bound that both
 * halves share is said by itself; else it walks from the chat's end.
 */
function cursorBound(list: string) {
  const [, name, word, value] = /^\((\w+)\.(lt|gt)\.([^,()"]+),and\(\1\.eq\.\3,/.exec(list) ?? []
  return name && condition(name, `${word}e.${value}`)
}

/** `created_at.desc,id.desc.nullslast` */
export function order(list: string) {
  return split(list).map((part) => {
    const [name = '', ...words] = part.split('.')
    const sql = words.map((word) => {
      if (word === 'asc' || word === 'desc') return word
      if (word === 'nullsfirst') return 'nulls first'
      if (word === 'nullslast') return 'nulls last'
      throw new BadRequest(`Nothing can be ordered by "${word}".`)
    })
    return [column(name), ...sql].join(' ')
  })
}

/** At commas outside of brackets and quotes: values hold dots, colons and signs of their own. */
function split(list: string) {
  const parts: string[] = []
  let depth = 0
  let quoted = false
  let start = 0
  for (let at = 0; at < list.length; at++) {
    const sign = list[at]
    if (quoted) {
      if (sign === '\\') at++
      else if (sign === '"') quoted = false
    } else if (sign === '"') quoted = true
    else if (sign === '(') depth++
    else if (sign === ')') depth--
    else if (sign === ',' && depth === 0) {
      parts.push(list.slice(start, at))
      start = at + 1
    }
  }
  if (list) parts.push(list.slice(start))
  return parts
}

function unquote(text: string) {
  return /^".*"$/s.test(text) ? text.slice(1, -1).replace(/\\(.)/gs, '$1') : text
}
