import { DatabaseSync } from 'node:sqlite'
import { expect, test } from 'vitest'
import { migrations, reads, writes } from './local-cache-sql.ts'

const db = new DatabaseSync(':memory:')
for (const text of migrations) db.exec(text)

// These run every few seconds or at every chat that is opened, with up to a million messages stored.
test.each([
  'page',
  'pageAfter',
  'roomMessageIds',
  'expiredMessages',
  'expiredMedia',
  'removeRoomMessages',
  'albumTombstones',
  'unpinAllBut',
] as const)('%s finds its rows by an index', (name) => {
  const text = { ...reads, ...writes }[name]
  const params = Array.from(text.matchAll(/\?/g), () => null)
  const plan = db.prepare(`EXPLAIN QUERY PLAN ${text}`).all(...params)
  expect(plan.map(({ detail }) => String(detail)).join('\n')).not.toMatch(/SCAN (messages|media|tombstones)/)
})
