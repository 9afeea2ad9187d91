import { setTimeout as pause } from 'node:timers/promises'
import type { Database } from '../../database/index.ts'
import { report } from '../report.ts'
import type { Change } from './bindings.ts'
import { type Channels, tell } from './channel.ts'
import type { Rights } from './rights.ts'

const RETRY_MS = 1_000
const GATHER_MS = 5

/** Hands each committed change to the pages that may see the row, in the order of the commits. */
export async function deliverChanges({
  database,
  channels,
  rights,
}: {
  database: Database
  channels: Channels
  rights: Rights
}) {
  let working = false
  let waiting = false
  let closed = false
  let current = Promise.resolve()

  function heard() {
    waiting = true
    if (working || closed) return
    working = true
    current = work()
  }

  async function work() {
    while (waiting && !closed) {
      try {
        waiting = false
        await deliverAll(await database.query<Change>('select * from realtime.take_changes()'))
        // a single change leaves at once; in a storm they are fetched by the handful
        await pause(GATHER_MS)
      } catch (error) {
        report('Changes wait', error)
        waiting = true
        await pause(RETRY_MS)
      }
    }
    working = false // in the same breath as the last look at `waiting`: nothing heard is missed
  }

  async function deliverAll(changes: Change[]) {
    try {
      for (const change of changes) await deliver(change)
    } catch (error) {
      // these changes are taken and won't come again: every page joins anew and reads what it missed
      for (const channel of channels.all()) channels.drop(channel)
      throw error
    }
  }

  async function deliver(change: Change) {
    const { schema, table, type, commit_timestamp, columns, record, old_record, readers, owner } = change
    if (table === 'devices' && record?.['signed_out_at']) await rights.markEnded(channels.all())
    if (table === 'conversation_members') await recheck((record ?? old_record)?.['user_id'] as string)
    // the same for everybody, so it is written out once
    const data = JSON.stringify({
      schema,
      table,
      type,
      commit_timestamp,
      columns,
      record,
      old_record,
      errors: null,
    })
    for (const reader of readers) {
      for (const { socket, topic, joinRef, ended, bindings } of channels.ofUser(reader)) {
        if (ended && reader !== owner) continue
        const ids = bindings.filter((binding) => binding.fits(change)).map(({ id }) => id)
        if (!ids.length) continue
        const head = JSON.stringify([joinRef, null, topic, 'postgres_changes']).slice(0, -1)
        tell(socket, `${head},{"ids":[${ids.join()}],"data":${data}}]`)
      }
    }
  }

  /** Who left a chat no longer hears who is typing there. */
  async function recheck(user: string) {
    for (const channel of channels.ofUser(user)) {
      if (channel.speaks === undefined) continue
      const { hears, speaks } = await rights.onTopic(channel.caller, channel.topic)
      channel.speaks = speaks
      if (!hears) channels.drop(channel)
    }
  }

  const stop = await database.listen('realtime_changes', heard)
  return {
    async close() {
      closed = true
      await stop()
      await current
    },
  }
}
