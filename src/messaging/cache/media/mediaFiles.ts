/*
 * Stores attachments as files, each with a row that holds its room, type, size and expiry. Small
 * files are written in one queued step; larger ones reserve their space, arrive in pieces outside
 * the queue and get their row at the end. Reads fill a map of addresses, from which cachedUri
 * answers without a request. Since a message or room may be removed during a wait, a streamed
 * write checks its target again for each piece and fails with cache_message_removed.
 */
import type { AttachmentKind } from '../../types.ts'
import { write, type CacheDriver, type Row } from '../driver.ts'
import { isExpired } from '../records.ts'
import { createRecentMap } from '../recentMap.ts'
import type { Removals } from '../removals.ts'
import type { MediaStats, MediaWriteOptions } from '../types.ts'
import type { WriteQueue } from '../writeQueue.ts'
import { LINK_PREVIEW_MIME, mediaKey, mediaKind } from './mediaIds.ts'
import { createSpace } from './space.ts'

const MIB = 1024 ** 2
/** Larger files go in pieces, so that other requests get through between them. */
const WHOLE_BYTES = MIB
const PREVIEW_BYTES = 460_000
const MAX_BYTES = 2048 * MIB
/** Last uses are noted together: a page of photos would otherwise write a row for each. */
const TOUCH_AFTER_MS = 1_000

type Target = { id: string; messageId: string; room: string; mime: string; options: MediaWriteOptions }

/**
 * Without a size, a stored file of any size is accepted.
 */
type Wanted = { messageId: string; mime: string; size?: number | undefined }

export type MediaFiles = ReturnType<typeof createMediaFiles>

/** Readable attachments as files, one row each. A file exists only with its row. */
export function createMediaFiles({
  driver,
  queue,
  removals,
  now,
  onEviction,
}: {
  driver: CacheDriver
  queue: WriteQueue
  removals: Removals
  now: () => number
  onEviction: (uri: string) => void
}) {
  const uris = createRecentMap<{ uri: string; size: number; expires?: string }>(512)
  // How many holders each file has; an id with none is absent, so has alone tells whether it is
  // pinned.
  const pins = new Map<string, number>()
  const streams = new Set<string>()
  const touched = new Set<string>()
  let touching: ReturnType<typeof setTimeout> | undefined
  // Bytes that running streams were granted but haven't written yet.
  let reservedBytes = 0
  let epoch = 0

  const nowText = () => new Date(now()).toISOString()
  const isPinned = (id: string) => pins.has(id)
  const { makeSpace, insist } = createSpace({ driver, check: queue.check, isPinned, remove: removeRow, now })

  /** Runs inside a queued write. */
  async function removeRow(row: Row) {
    const id = String(row.id)
    const uri = uris.get(id)?.uri ?? (await driver.fileUri(id))
    // The file goes before its row: if the second step fails, a row without a file is left, never
    // a file without a row.
    await driver.removeFile(id)
    await driver.batch([write('removeMedia', id)])
    uris.delete(id)
    if (uri) onEviction(uri)
  }

  async function removeById(id: string) {
    const [row] = await driver.all('media', id)
    if (row) await removeRow(row)
  }

  function touch(id: string) {
    touched.add(id)
    // The first use starts the timer and later ones join it, so 80 photos within a second become
    // one batch of 80 writes.
    touching ??= setTimeout(() => {
      touching = undefined
      const writes = [...touched].map((mediaId) => write('touchMedia', now(), mediaId))
      touched.clear()
      queue.mutate(() => driver.batch(writes)).catch(() => {}) // only the order of eviction hangs on it
    }, TOUCH_AFTER_MS)
  }

  function checkTarget({ messageId, room, options }: Target) {
    queue.check()
    const { roomEpoch, mediaEpoch, expires } = options
    // Looks only at state in memory, which makes it cheap enough to repeat for each chunk. An
    // epoch left undefined is not compared.
    const stale =
      removals.isForgotten(room) ||
      removals.isRemovedNow(messageId) ||
      (roomEpoch !== undefined && roomEpoch !== removals.roomEpoch(room)) ||
      (mediaEpoch !== undefined && mediaEpoch !== epoch) ||
      isExpired(expires, nowText())
    if (stale) throw new Error('cache_message_removed')
  }

  /** Runs inside a queued write. */
  async function admit(target: Target, bytes: number) {
    checkTarget(target)
    if (await removals.isRemoved(target.messageId)) throw new Error('cache_message_removed')
    // Includes what other streams have yet to write: with 30 MiB outstanding, a file of 10 MiB
    // asks for 40.
    await makeSpace(bytes + reservedBytes)
    queue.check()
  }

  async function storeRow({ id, room, mime, options }: Target, size: number, uri: string) {
    const { pinned, expires } = options
    try {
      await driver.batch([write('putMedia', id, room, mime, size, now(), pinned ? 1 : 0, expires ?? null)])
    } catch (error) {
      // A file whose row couldn't be written is removed again; failing at that too must not hide
      // the first error.
      await driver.removeFile(id).catch(() => {})
      throw error
    }
    uris.set(id, { uri, size, expires })
    return uri
  }

  function pin(messageId: string, mime: string): () => void {
    const id = mediaKey(messageId, mime)
    pins.set(id, (pins.get(id) ?? 0) + 1)
    let held = true
    return () => {
      if (!held) return
      held = false
      // stop clears the counts while holders may remain, so a missing one is read as 1 and ends at
      // zero.
      const left = (pins.get(id) ?? 1) - 1
      if (left) pins.set(id, left)
      else pins.delete(id)
    }
  }

  async function putMediaStream(
    messageId: string,
    room: string,
    mime: string,
    size: number,
    chunks: AsyncIterable<Uint8Array>,
    options: MediaWriteOptions = {},
  ): Promise<string> {
    if (!Number.isSafeInteger(size) || size < 1 || size > MAX_BYTES) throw new Error('cache_file_invalid')
    const id = mediaKey(messageId, mime)
    if (streams.has(id)) throw new Error('cache_file_busy')
    // Taken now if the caller gave none, so that a change of the room's epoch during the stream is
    // noticed.
    const roomEpoch = options.roomEpoch ?? removals.roomEpoch(room)
    const target = { id, messageId, room, mime, options: { ...options, roomEpoch } }
    const release = pin(messageId, mime)
    // Stays 0 until the space is reserved, so that the finally block gives back exactly what this
    // stream still holds.
    let unwritten = 0
    let finished = false
    streams.add(id)
    try {
      await queue.mutate(async () => {
        await admit(target, size)
        reservedBytes += size
        unwritten = size
        await driver.beginFile(id)
      })
      // Pieces are appended outside the queue, which lets other writes through while a long file
      // arrives.
      for await (const chunk of chunks) {
        checkTarget(target)
        if (chunk.length > unwritten) throw new Error('cache_write_incomplete')
        // The offset is what has been written: of 2,500,000 bytes, after a first chunk of
        // 1,048,576, it is 1,048,576.
        await driver.appendFile(id, size - unwritten, chunk)
        unwritten -= chunk.length
        reservedBytes -= chunk.length
      }
      if (unwritten) throw new Error('cache_write_incomplete')
      return await queue.mutate(async () => {
        checkTarget(target)
        const uri = await driver.finishFile(id, size)
        // Set before storeRow, which removes the finished file itself on failure; abortFile is for
        // files still being written.
        finished = true
        return storeRow(target, size, uri)
      })
    } finally {
      release()
      reservedBytes -= unwritten
      streams.delete(id)
      if (!finished) await driver.abortFile(id).catch(() => {})
    }
  }

  /** Null for those that aren't here. The shell is asked once, however many they are. */
  async function addressesOf(wanted: readonly Wanted[]): Promise<(string | null)[]> {
    queue.check()
    if (!wanted.length) return []
    const ids = wanted.map(({ messageId, mime }) => mediaKey(messageId, mime))
    const [rows, removed] = await Promise.all([
      driver.files(ids),
      removals.removedAmong(wanted.map(({ messageId }) => messageId)),
    ])
    queue.check()
    const found = new Map(rows.map((row) => [row.id, row]))
    return wanted.map(({ messageId, size }, index) => {
      const id = ids[index]
      const row = found.get(id)
      const expires = row?.expires === null ? undefined : String(row?.expires)
      const fits = row && !isExpired(expires, nowText()) && (size === undefined || size === row.size)
      // The message may have been removed while the rows were read, hence the second look in
      // memory.
      if (!fits || removed.has(messageId) || removals.isRemovedNow(messageId)) {
        uris.delete(id)
        return null
      }
      const uri = String(row.uri)
      uris.set(id, { uri, size: Number(row.size), expires })
      touch(id)
      return uri
    })
  }

  async function* slices(bytes: Uint8Array) {
    // Yields views, not copies: 2.5 MiB gives pieces of 1, 1 and 0.5 MiB.
    for (let at = 0; at < bytes.length; at += WHOLE_BYTES) yield bytes.subarray(at, at + WHOLE_BYTES)
  }

  return {
    makeSpace,
    insist,
    removeRow,
    removeById,
    pin,
    putMediaStream,
    epoch: () => epoch,
    raiseEpoch: () => void (epoch += 1),
    forgetUris: uris.clear,

    // Undefined means that no usable address is known in memory, not that the file is missing;
    // addressesOf settles that.
    cachedUri: (messageId: string, mime: string, size?: number): string | undefined => {
      if (!queue.isValid() || removals.isRemovedNow(messageId)) return undefined
      const known = uris.get(mediaKey(messageId, mime))
      if (!known || isExpired(known.expires, nowText())) return undefined
      return size === undefined || size === known.size ? known.uri : undefined
    },

    addressesOf,
    media: async (messageId: string, mime: string, size?: number): Promise<string | null> =>
      (await addressesOf([{ messageId, mime, size }]))[0],

    putMedia: async (
      messageId: string,
      room: string,
      mime: string,
      bytes: Uint8Array,
      options: MediaWriteOptions = {},
    ): Promise<string> => {
      const isPreview = mime === LINK_PREVIEW_MIME
      if (!isPreview && bytes.length > WHOLE_BYTES)
        return putMediaStream(messageId, room, mime, bytes.length, slices(bytes), options)
      const target = { id: mediaKey(messageId, mime), messageId, room, mime, options }
      return queue.mutate(async () => {
        if (isPreview && bytes.length > PREVIEW_BYTES) throw new Error('cache_preview_invalid')
        await admit(target, bytes.length)
        return storeRow(target, bytes.length, await driver.putFile(target.id, bytes))
      })
    },

    discardMedia: async (messageId: string, mime: string) => {
      await queue.mutate(() => removeById(mediaKey(messageId, mime)))
    },

    /** Everything of these kinds that nobody needs right now. */
    async clearKinds(kinds: readonly AttachmentKind[]) {
      // Raised before the queue is entered, so writes that carry the old epoch fail instead of
      // storing files after the clearing.
      epoch += 1
      await queue.mutate(async () => {
        for (let after = ''; ;) {
          const rows = await driver.all('mediaPage', after)
          if (!rows.length) return
          for (const row of rows) {
            queue.check()
            // Moves on past rows that are kept as well; otherwise a page of pinned files would
            // come back for ever.
            after = String(row.id)
            const listed = kinds.includes(mediaKind(String(row.mime)))
            if (listed && !row.pinned && !isPinned(after)) await removeRow(row)
          }
        }
      })
    },

    stats: async (): Promise<MediaStats[]> => {
      queue.check()
      return (await driver.all('mediaStats')) as unknown as MediaStats[]
    },

    mimeForUri: async (uri: string): Promise<string | undefined> => {
      const name = uri.split('/').at(-1)!.split('.')[0]
      // The whole address is compared, since a name of 64 hex digits could also appear in a path
      // outside the cache.
      if (!/^[0-9a-f]{64}$/.test(name) || (await driver.fileUri(name)) !== uri) return undefined
      const [row] = await driver.all('media', name)
      return row && String(row.mime)
    },

    stop() {
      clearTimeout(touching)
      uris.clear()
      pins.clear()
    },
  }
}
