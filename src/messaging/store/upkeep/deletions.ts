// What was deleted while this computer was off or its feed was away may still lie on its disk, also in chats that
// nobody opens.
import type { SupabaseClient } from '@supabase/supabase-js'

import type { Matter } from '../../../lib/work/matter.ts'
import { createRun } from '../../../lib/work/runs.ts'
import { answer } from '../../../service/requests.ts'
import type { TextStore } from '../../../service/surroundings.ts'
import { functions } from '../../backend/names.ts'
import type { LocalCache } from '../../cache/index.ts'
import { removeAlbumMembers } from '../../payloads/index.ts'
import type { Chats } from '../chats.ts'

export function createDeletionCheck({
  client,
  keyValue,
  chats,
  matter,
  cacheOpened,
  userId,
}: {
  client: SupabaseClient
  keyValue: TextStore
  chats: Chats
  matter: Matter
  cacheOpened: () => Promise<LocalCache | null>
  userId: string
}) {
  /** Holds the service's time from which on nothing is known yet. */
  const name = `ruvo.deletions.v1.${userId}`

  const run = createRun(async () => {
    const since = (await keyValue.get(name)) ?? '1970-01-01T00:00:00Z'
    const { ids, next } = await matter.still(
      answer<{ ids: string[]; next: string }>(client.rpc(functions.deletedMessages, { since })),
    )
    const gone = new Set(ids)
    for (const [id, window] of Object.entries(chats.get().messages)) {
      if (window.some((message) => gone.has(message.id)))
        chats.setWindow(id, removeAlbumMembers(window, gone))
    }
    const cache = await matter.still(cacheOpened())
    for (const id of ids) await matter.still(cache?.removeMessage(id))
    if (cache) await keyValue.set(name, next)
  })
  return run.fresh
}
