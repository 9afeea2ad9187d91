import type { Row } from '../../database/index.ts'

export type Change = {
  schema: string
  table: string
  type: 'INSERT' | 'UPDATE' | 'DELETE'
  commit_timestamp: string
  record: Row | null
  old_record: Row | null
  columns: { name: string; type: string }[]
  readers: string[]
  owner: string | null
}

/** What a page asked for: the fields that it must get back as it sent them. */
export type Wish = { event: string; schema?: string; table?: string; filter?: string }
export type Binding = { id: number; fits(change: Change): boolean }

const LONGEST = 500

let count = 0

/** Nothing for a wish that is not offered: it could only fail later, when changes are on their way to everybody. */
export function bind(wish: Wish): Binding | undefined {
  if (!['*', 'INSERT', 'UPDATE', 'DELETE'].includes(wish.event)) return undefined
  if (JSON.stringify(wish).length > LONGEST) return undefined
  const filter = /^([a-z_]+)=eq\.(.*)$/s.exec(String(wish.filter))
  if (wish.filter && !filter) return undefined
  const [, column, value] = filter ?? []
  return {
    id: ++count,
    fits(change) {
      if (wish.event !== '*' && wish.event !== change.type) return false
      if (wish.schema && wish.schema !== '*' && wish.schema !== change.schema) return false
      if (wish.table && wish.table !== '*' && wish.table !== change.table) return false
      return !column || String((change.record ?? change.old_record)?.[column]) === value
    },
  }
}
