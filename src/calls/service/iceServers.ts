import type { SupabaseClient } from '@supabase/supabase-js'

import type { IceServer } from '../types.ts'
import { edgeFunctions } from './rows.ts'

const DEADLINE_MS = 6000
const GOOD_FOR_MS = 45 * 60_000
/** Without relays, or without an answer: it is worth asking again soon. */
const FALLBACK_FOR_MS = 30_000

/** Who helps two computers behind routers to find each other. Relays are lent to one person: each needs a list of their own. */
export function createIceServers({
  client,
  stunUrls,
  now,
}: {
  client: SupabaseClient
  /** For a service that lends no relay; may be empty. */
  stunUrls: readonly string[]
  now: () => number
}): () => Promise<readonly IceServer[]> {
  // An entry without addresses makes the browser refuse the whole connection.
  const fallback: readonly IceServer[] = stunUrls.length ? [{ urls: [...stunUrls] }] : []
  let known: { servers: readonly IceServer[]; until: number } | undefined
  let asking: Promise<readonly IceServer[]> | undefined

  async function ask() {
    const { data } = await client.functions
      .invoke<{ iceServers?: IceServer[] }>(edgeFunctions.iceServers, { timeout: DEADLINE_MS })
      .catch(() => ({ data: null }))
    const lent = Array.isArray(data?.iceServers) && data.iceServers.length ? data.iceServers : null
    known = { servers: lent ?? fallback, until: now() + (lent ? GOOD_FOR_MS : FALLBACK_FOR_MS) }
    return known.servers
  }

  return async function getCallIceServers() {
    if (known && now() < known.until) return known.servers
    asking ??= ask().finally(() => (asking = undefined))
    return asking
  }
}
