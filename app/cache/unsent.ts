// Unsent messages exist nowhere else, and neither do their files.
import { createHash } from 'node:crypto'
import type { DatabaseSync } from 'node:sqlite'
import type { UnsentRow } from '../../src/lib/bridge.ts'
import { writes } from '../../src/lib/local-cache-sql.ts'

/** As much of an outbox entry as the shell reads. */
type Entry = {
  items?: {
    message: { id: string; attachment?: { mimeType: string; size: number } }
  }[]
}

/** A record that a damaged database gave may be anything. */
export function isUnsentRow(value: unknown): value is UnsentRow {
  const { id, room, data, updated } = value as Record<string, unknown>
  if ([id, room, data].some((text) => typeof text !== 'string') || typeof updated !== 'number') return false
  try {
    filesOfUnsent([value as UnsentRow])
    return true
  } catch {
    return false
  }
}

/** The files that the messages need, told by themselves: no lost table of files can cost one. */
export function filesOfUnsent(rows: readonly UnsentRow[]) {
  return rows.flatMap(({ room, data }) =>
    ((JSON.parse(data) as Entry).items ?? []).flatMap(({ message: { id, attachment } }) => {
      if (!attachment?.size) return []
      const { mimeType: mime, size } = attachment
      return [{ id: createHash('sha256').update(`${id}:${mime}`).digest('hex'), room, mime, size }]
    }),
  )
}

export function putUnsent(db: DatabaseSync, rows: readonly UnsentRow[]) {
  const putOutbox = db.prepare(writes.putOutbox)
  for (const { id, room, data, updated } of rows) putOutbox.run(id, room, data, updated)
  const putMedia = db.prepare(writes.putMedia)
  for (const { id, room, mime, size } of filesOfUnsent(rows))
    putMedia.run(id, room, mime, size, Date.now(), 1, null)
}
