// Cards for links in texts: fetched by the service, kept with their message.
import type { SupabaseClient } from '@supabase/supabase-js'

import { withRequestDeadline } from '../../service/deadlines.ts'
import { edgeFunctions } from '../backend/names.ts'
import { LINK_PREVIEW_MIME, type CacheSessions, type LocalCache } from '../cache/index.ts'
import { isRecord } from '../payloads/record.ts'
import type { Message } from '../types.ts'
import { createLinkPreviewCache } from './memory.ts'
import { checkedPreview, type LinkPreview } from './preview.ts'

export type { LinkPreview } from './preview.ts'
export { firstPreviewUrl, publicPreviewUrl, videoProvider } from './urls.ts'

/**
 * Covers looking up the session as well as the request itself.
 */
const DEADLINE_MS = 14_000
/**
 * Counted in characters of JSON: a picture of the longest permitted size, 450,000, leaves 10,000
 * for the rest.
 */
const MAX_STORED = 460_000

type LinkedMessage = Pick<Message, 'id' | 'conversationId' | 'expiresAt'>

export type LinkPreviews = ReturnType<typeof createLinkPreviews>

/**
 * With a message, the account's local cache is tried first, then memory, then the service; without
 * one, the local cache is left out. `clearings` is noted at the start of each way and compared
 * after its waits.
 */
export function createLinkPreviews({
  client,
  caches,
  fetch,
  now,
}: {
  client: SupabaseClient
  caches: CacheSessions
  fetch: typeof globalThis.fetch
  now: () => number
}) {
  const memory = createLinkPreviewCache({ fetch: ask, now })
  /** Rises when previews are switched off or the account changes: whoever still looks for one must not ask then. */
  let clearings = 0

  // Called by the memory when a question's turn comes, which may be well after it was put.
  async function ask(url: string, owner: string): Promise<LinkPreview | null> {
    const began = clearings
    return withRequestDeadline(async (signal) => {
      const { data } = await client.auth.getSession()
      // The session may have changed while the question waited; it must not go out with another
      // account's token.
      if (signal.aborted || began !== clearings || data.session?.user.id !== owner) return null
      const headers = { Authorization: `Bearer ${data.session.access_token}` }
      const answer = await client.functions.invoke<unknown>(edgeFunctions.linkPreview, {
        body: { url },
        headers,
        signal,
      })
      return !answer.error && isRecord(answer.data) ? checkedPreview(answer.data.preview, url) : null
    }, DEADLINE_MS)
  }

  async function stored(cache: LocalCache, id: string, url: string): Promise<LinkPreview | null> {
    const address = await cache.media(id, LINK_PREVIEW_MIME)
    const body = address && (await (await fetch(address)).text())
    if (!body || body.length > MAX_STORED) return null
    const record: unknown = JSON.parse(body)
    // A null `expires` means that the message has no end. An entry whose time equals now is
    // already over.
    if (!isRecord(record) || (typeof record.expires === 'number' && record.expires <= now())) return null
    return checkedPreview(record.preview, url) // an edited text may hold another link by now
  }

  /** With the message, so that it goes when the message goes. */
  async function withMessage(cache: LocalCache, url: string, owner: string, message: LinkedMessage) {
    const { id, conversationId, expiresAt } = message
    const began = clearings
    // Taken before the first wait and handed to `putMedia` too, so that reading, asking and
    // storing are all measured against the same state.
    const epochs = { roomEpoch: cache.roomEpoch(conversationId), mediaEpoch: cache.mediaEpoch }
    // Asked again after each longer step, since the account, the room's contents or the message
    // may have gone meanwhile.
    const matters = async () =>
      caches.activeLocalCache() === cache &&
      cache.roomEpoch(conversationId) === epochs.roomEpoch &&
      cache.mediaEpoch === epochs.mediaEpoch &&
      (!expiresAt || Date.parse(expiresAt) > now()) &&
      !(await cache.isRemoved(id))

    if (!(await matters())) return null
    // A broken entry, such as unreadable JSON, counts as none, and the preview is asked for anew.
    const known = await stored(cache, id, url).catch(() => null)
    if (known) return (await matters()) ? known : null
    // The counter is compared after the wait and directly before asking, so no switching off can
    // slip in between.
    const preview = (await matters()) && began === clearings && (await memory.get(url, owner))
    if (!preview || !(await matters())) return null
    const expires = expiresAt ? Date.parse(expiresAt) : null
    const bytes = new TextEncoder().encode(JSON.stringify({ expires, preview }))
    // If storing fails, the preview is still shown; it is merely not kept with the message.
    await cache
      .putMedia(id, conversationId, LINK_PREVIEW_MIME, bytes, { ...epochs, expires: expiresAt })
      .catch(() => {})
    return (await matters()) ? preview : null
  }

  const isCurrent = (cache: LocalCache) => caches.activeLocalCache() === cache
  const stops = [
    // What was removed must not come back from memory.
    caches.observeMessageRemovals((cache) => isCurrent(cache) && memory.reset()),
    caches.observeMediaClears(
      (cache, kinds) => isCurrent(cache) && kinds.includes('document') && memory.reset(),
    ),
  ]

  return {
    /** Null whenever there is nothing to show: a card then says so. */
    async getLinkPreview(url: string, owner: string, message?: LinkedMessage): Promise<LinkPreview | null> {
      const began = clearings
      const cache = message ? await caches.getLocalCache(owner) : null
      // Getting the cache can take a while, and previews may have been switched off in that time.
      if (began !== clearings) return null
      if (!cache || !message) return memory.get(url, owner)
      return withMessage(cache, url, owner, message).catch(() => null)
    },
    clearLinkPreviews() {
      // Both steps are needed: the counter stops those who have not reached the memory yet, the
      // reset empties it and turns away those who wait there.
      clearings += 1
      memory.reset()
    },
    stop: () => stops.forEach((stop) => stop()),
  }
}
