import { type Row, rowOf } from '../rows/index.ts'

const ABOUT = ['kind', 'version', 'source']

/** What an entry of the memory holds, without what it tells of itself. Its source decides the form. */
export function memoryContent(memory: Row): unknown[] {
  const summary = rowOf(memory['summary'])
  const held = summary && Object.keys(summary).length ? summary : memory
  return Object.entries(held).flatMap(([name, value]) => (ABOUT.includes(name) ? [] : [value]))
}
