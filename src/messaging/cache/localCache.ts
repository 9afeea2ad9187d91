/*
 * Builds the parts of one opened cache over a shared driver and write queue, and returns them as a
 * single object. Most calls pass straight through to history, media, removals or the outbox; the
 * code here covers changes that touch several of them, such as removing a message or room, or
 * changing retention. Those first update the state in memory, then queue the writes, so that calls
 * made meanwhile can already see the change.
 */
import type { UnsentRow } from '../../lib/bridge.ts'
import type { Attachment, AttachmentKind } from '../types.ts'
import { write, type CacheDriver } from './driver.ts'
import { createHistory } from './history.ts'
import { createMediaFiles } from './media/mediaFiles.ts'
import { LINK_PREVIEW_MIME, mediaKey } from './media/mediaIds.ts'
import { openOutboxRows } from './outboxRows.ts'
import { createRemovals } from './removals.ts'
import { createRetention } from './retention.ts'
import type { LocalCache } from './types.ts'
import { createWriteQueue } from './writeQueue.ts'

/** What only the sessions may do. */
export type OpenCache = LocalCache & {
  /** Ends it for a fresh one, which takes over what this gives. */
  retire: () => Promise<UnsentRow[]>
  close: (remove: boolean) => Promise<void>
}

export async function openLocalCache({
  userId,
  driver,
  now,
  on,
}: {
  userId: string
  driver: CacheDriver
  now: () => number
  on: {
    messageRemoved: (cache: LocalCache, messageId: string) => void
    mediaEvicted: (uri: string) => void
    mediaCleared: (cache: LocalCache, kinds: readonly AttachmentKind[]) => void
  }
}): Promise<OpenCache> {
  const queue = createWriteQueue({ driver })
  const removals = createRemovals({ driver, queue })
  const retention = createRetention()
  const media = createMediaFiles({ driver, queue, removals, now, onEviction: on.mediaEvicted })
  // Loaded before history is made, because history asks the outbox without waiting whether a
  // message is still queued.
  const outbox = await openOutboxRows({
    driver,
    queue,
    removals,
    insist: media.insist,
    now,
    mediaKey,
  })
  const history = createHistory({ driver, queue, removals, retention, media, outbox, now })
  const nowText = () => new Date(now()).toISOString()

  async function removeMessage(id: string, attachment?: Attachment) {
    removals.markRemoved(id)
    on.messageRemoved(cache, id)
    history.forgetSavedMessage(id)
    await queue.mutate(async () => {
      // The files are looked up first, since their keys may come from the row that the batch
      // deletes.
      const files = await history.filesOf(id, attachment)
      // The tombstone and the deletion go in one batch, so neither can stand without the other.
      await media.insist(() => driver.batch([write('putTombstone', id), write('removeMessage', id)]))
      for (const file of [mediaKey(id, LINK_PREVIEW_MIME), ...files]) await media.removeById(file)
    })
  }

  // With forget the conversation and its outbox go too; without it only the chat's content is
  // cleared.
  async function removeRoom(room: string, forget = false) {
    removals.markRoom(room, forget)
    if (forget) outbox.dropRoom(room)
    await queue.mutate(async () => {
      // What waits in a cleared chat was written since: it stays, with its files, and is sent.
      const isGone = (id: unknown) => forget || !outbox.holds(String(id))
      const ids = (await driver.all('roomMessageIds', room)).filter((row) => isGone(row.id))
      await queue.writeAll(ids.map((row) => write('putTombstone', row.id)))
      for (const row of await driver.all('roomMedia', room))
        if (forget || !row.pinned) await media.removeRow(row)
      // Comes after the tombstones, which need the ids of the rows deleted here.
      await driver.batch([
        write('removeRoomMessages', room),
        ...(forget ? [write('removeRoomOutbox', room), write('removeConversation', room)] : []),
      ])
      // Otherwise a conversation that returns with the same JSON would pass for written and be
      // skipped by persist.
      history.forgetSaved()
    })
  }

  const cache: OpenCache = {
    userId,
    get valid() {
      return queue.isValid()
    },
    check: queue.check,

    roomEpoch: removals.roomEpoch,
    isRemoved: removals.isRemoved,
    isRemovedNow: removals.isRemovedNow,
    beginHistoryRead: removals.beginHistoryRead,
    async reconcileLiveMessageIds(read, ids) {
      await removals.reconcileLiveMessageIds(read, ids)
    },

    conversations: history.conversations,
    page: history.page,
    persist: history.persist,
    withFiles: history.withFiles,
    rememberDimensions: history.rememberDimensions,
    historyBytes: history.historyBytes,

    async setRetention(room, expiresAt, changedAt = nowText()) {
      const time = nowText()
      const expires = expiresAt ?? null
      // Media writes that carry the old epoch are refused from here on, as their expiry may be out
      // of date.
      media.raiseEpoch()
      retention.set(room, changedAt, expiresAt)
      // The statements below change rows behind the saved JSON, and the remembered addresses carry
      // the old expiry.
      history.forgetSaved()
      media.forgetUris()
      await queue.mutate(() =>
        driver.batch([
          write('retentionMessages', expires, expires, room, time),
          write('retentionMedia', expires, room, time),
          write('retentionConversation', expires, room),
        ]),
      )
    },
    removeMessage,
    removeRoom,
    // Forgets each stored conversation that isn't in liveIds, so an empty list forgets them all;
    // pass it only a complete list.
    async reconcileRooms(liveIds) {
      const live = new Set(liveIds)
      for (const { id } of await history.conversations()) if (!live.has(id)) await removeRoom(id, true)
      removals.welcomeBack(liveIds)
    },
    async expire() {
      // removeMessage queues its own write, so this loop stays outside mutate, while removeRow
      // below has to run inside one. Each round asks again until no row is left.
      for (;;) {
        const rows = await driver.all('expiredMessages', nowText())
        if (!rows.length) break
        for (const row of rows) await removeMessage(String(row.id))
      }
      await queue.mutate(async () => {
        await driver.batch([write('expireConversationPreviews', nowText())])
        for (;;) {
          const rows = await driver.all('expiredMedia', nowText())
          if (!rows.length) break
          for (const row of rows) await media.removeRow(row)
        }
      })
    },

    get mediaEpoch() {
      return media.epoch()
    },
    mediaKey,
    cachedUri: media.cachedUri,
    media: media.media,
    putMedia: media.putMedia,
    putMediaStream: media.putMediaStream,
    pin: media.pin,
    discardMedia: media.discardMedia,
    async clearMedia(kinds) {
      on.mediaCleared(cache, kinds)
      await media.clearKinds(kinds)
    },
    stats: media.stats,
    mimeForUri: media.mimeForUri,

    nextOutboxOrder: outbox.nextOrder,
    async outbox() {
      queue.check()
      return outbox.inOrder()
    },
    queued: outbox.get,
    async hasPendingOutbox() {
      queue.check()
      return !outbox.isEmpty()
    },
    putOutbox: outbox.put,
    removeOutbox: outbox.remove,
    forgetOutbox: outbox.forget,

    async retire() {
      media.stop()
      // The outbox is read after the queue has ended, so that it includes the last writes.
      await queue.end()
      return outbox.unsent()
    },
    close(remove) {
      media.stop()
      return queue.close(remove)
    },
  }
  return cache
}
