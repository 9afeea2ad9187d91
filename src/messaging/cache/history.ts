/*
 * Reads and writes conversations and messages, and gives messages the addresses of their files on
 * the way out. A read parses JSON rows, marks interrupted sends as failed and looks up files; a
 * write filters out what is removed, expired or unchanged, makes space and queues one set of
 * writes. What counts as unchanged rests on two maps of the JSON last written, so a route that
 * deletes or re-dates rows has to clear them, as localCache.ts does.
 */
import type { CacheWrite } from '../../lib/bridge.ts'
import type { Conversation, Message } from '../types.ts'
import { write, type CacheDriver } from './driver.ts'
import type { MediaFiles } from './media/mediaFiles.ts'
import { mediaKey, soundtrackOf } from './media/mediaIds.ts'
import type { OutboxRows } from './outboxRows.ts'
import { createRecentMap } from './recentMap.ts'
import { hideExpiredPreview, isExpired, readConversation, strip } from './records.ts'
import type { Removals } from './removals.ts'
import type { Retention } from './retention.ts'
import type { Cursor } from './types.ts'
import type { WriteQueue } from './writeQueue.ts'

const PAGE = 80
/**
 * A larger limit is cut to this without an error: asking for 500 gives at most 300, which doesn't
 * mean that the history ends there.
 */
const MAX_PAGE = 300
/** Later than every message. */
const END: Cursor = { createdAt: '9999', id: '~' }

export type History = ReturnType<typeof createHistory>

/** Conversations and messages. */
export function createHistory({
  driver,
  queue,
  removals,
  retention,
  media,
  outbox,
  now,
}: {
  driver: CacheDriver
  queue: WriteQueue
  removals: Removals
  retention: Retention
  media: MediaFiles
  outbox: OutboxRows
  now: () => number
}) {
  const nowText = () => new Date(now()).toISOString()
  const savedConversations = new Map<string, string>()
  const savedMessages = createRecentMap<string>(2000)
  /** Handed in as "sending" since the cache was opened; some of them are sent without the outbox. */
  const sending = new Set<string>()

  /** Nobody sends what an earlier run left half-sent, unless it stands in the outbox. */
  function settle(message: Message): Message {
    // Only the returned copy changes; the row keeps its status. A message persisted as sending in
    // this session, or one waiting in the outbox, stays as it is.
    const interrupted = message.status === 'sending' && !sending.has(message.id) && !outbox.holds(message.id)
    return interrupted ? { ...message, status: 'failed' } : message
  }

  async function stored(id: string): Promise<Message | undefined> {
    const [row] = await driver.all('message', id)
    return row && (JSON.parse(String(row.data)) as Message)
  }

  // The JSON has to stay the last parameter, because persist takes the size of each write from
  // there.
  const put = (message: Message): CacheWrite => {
    const { id, conversationId, createdAt, expiresAt } = message
    return write('putMessage', id, conversationId, createdAt, expiresAt ?? null, JSON.stringify(message))
  }

  async function withFiles(messages: readonly Message[]): Promise<Message[]> {
    const wanted = messages.flatMap(({ id, attachment }) => {
      if (!attachment) return []
      const { mimeType: mime, size, soundtrack: track } = attachment
      const file = { messageId: id, mime, size }
      return track ? [file, { messageId: soundtrackOf(id), mime: track.mimeType, size: track.size }] : [file]
    })
    // Only files without an address in memory cost a request; the rest are filled in from
    // cachedUri below.
    const unknown = wanted.filter(({ messageId, mime, size }) => !media.cachedUri(messageId, mime, size))
    const albumIds = messages.flatMap(({ attachment }) => attachment?.album?.items ?? [])
    const [addresses, removed] = await Promise.all([
      media.addressesOf(unknown),
      removals.removedAmong([...new Set(albumIds.map(({ messageId }) => messageId))]),
    ])
    const found = new Map(unknown.map(({ messageId }, index) => [messageId, addresses[index] ?? undefined]))
    // An id that was asked for keeps its answer even when that is undefined, hence has before get.
    const uriOf = (id: string, { mimeType, size }: { mimeType: string; size?: number }) =>
      found.has(id) ? found.get(id) : media.cachedUri(id, mimeType, size)

    return messages.map((message) => {
      const { id, attachment, unavailableAlbumIds = [] } = message
      if (!attachment) return message
      const { soundtrack, album } = attachment
      // Album items are messages of their own and may be removed one by one; the ids found gone
      // are added to those the message already lists.
      const gone = album?.items.map((item) => item.messageId).filter((itemId) => removed.has(itemId)) ?? []
      return {
        ...message,
        ...(gone.length && { unavailableAlbumIds: [...new Set([...unavailableAlbumIds, ...gone])] }),
        attachment: {
          ...attachment,
          localUri: uriOf(id, attachment),
          soundtrack: soundtrack && { ...soundtrack, localUri: uriOf(soundtrackOf(id), soundtrack) },
        },
      }
    })
  }

  async function page(conversationId: string, cursor = END, limit = PAGE, after = false) {
    queue.check()
    const { createdAt, id } = cursor
    const rows = await driver.all(
      after ? 'pageAfter' : 'page',
      conversationId,
      nowText(),
      createdAt,
      createdAt,
      id,
      Math.min(limit, MAX_PAGE),
    )
    // The cache may have ended while the rows were being read, so its state is checked on both
    // sides of the wait.
    queue.check()
    const messages = rows.map((row) => settle(JSON.parse(String(row.data)) as Message))
    if (!after) messages.reverse()
    return withFiles(messages)
  }

  /** Newest first. */
  async function conversations(): Promise<Conversation[]> {
    queue.check()
    const rows = await driver.all('conversations')
    const time = nowText()
    return rows
      .map((row) => hideExpiredPreview(readConversation(String(row.data)), time))
      .toSorted((a, b) => (a.updatedAt < b.updatedAt ? 1 : a.updatedAt > b.updatedAt ? -1 : 0))
  }

  /** A photo's size on screen may be known here only, from when it was first shown. */
  async function withDimensions(message: Message): Promise<Message> {
    // put replaces the stored JSON whole, so sizes known only there would be lost. An incoming
    // image without a height, stored as 800 by 600, is written with both stored numbers.
    const { attachment, kind } = message
    if (!attachment || (kind !== 'image' && kind !== 'video')) return message
    if (attachment.width && attachment.height) return message
    const { width, height } = (await stored(message.id))?.attachment ?? {}
    return width && height ? { ...message, attachment: { ...attachment, width, height } } : message
  }

  return {
    page,
    withFiles,
    conversations,

    /** Forgets what was written, so that everything is written anew. */
    forgetSaved() {
      savedConversations.clear()
      savedMessages.clear()
    },
    forgetSavedMessage: (id: string) => savedMessages.delete(id),

    persist: (
      list: readonly Conversation[],
      messagesByConversation: Readonly<Record<string, readonly Message[]>>,
    ) =>
      queue.mutate(async () => {
        const time = nowText()
        const changedConversations = list
          .filter(({ id }) => !removals.isForgotten(id))
          .map((conversation) => [conversation.id, JSON.stringify(hideExpiredPreview(conversation, time))])
          .filter(([id, json]) => savedConversations.get(id) !== json)
        // Retention is applied first, so the expiry check and the compared JSON both see its
        // result.
        const changed = Object.values(messagesByConversation)
          .flat()
          .map((message) => strip(retention.apply(message)))
          .filter(
            (message) =>
              !removals.isForgotten(message.conversationId) &&
              !message.agentActivity &&
              !isExpired(message.expiresAt, time),
          )
          .map((message) => ({ message, json: JSON.stringify(message) }))
          .filter(({ message, json }) => savedMessages.get(message.id) !== json)
        if (!changedConversations.length && !changed.length) return

        const gone = await removals.removedAmong(changed.map(({ message }) => message.id))
        const kept = changed.filter(({ message }) => !gone.has(message.id))
        const writes: CacheWrite[] = changedConversations.map(([id, json]) =>
          write('putConversation', id, json),
        )
        // Keeps sending in step with what is written, so that settle can tell a send of this
        // session from one left by an earlier run.
        for (const { message } of kept) {
          if (message.status === 'sending') sending.add(message.id)
          else sending.delete(message.id)
          writes.push(put(await withDimensions(message)))
        }
        // A UTF-16 unit takes at most three bytes in UTF-8, so 1,000 characters ask for 3,000
        // bytes and the estimate never falls short of the text.
        const characters = writes.reduce((sum, { params }) => sum + String(params.at(-1)).length, 0)
        await media.makeSpace(characters * 3)
        await queue.writeAll(writes)
        // Noted only after the writes went through; if they fail, the next persist finds the same
        // differences and tries again.
        for (const [id, json] of changedConversations) savedConversations.set(id, json)
        // The JSON kept here is the one before withDimensions added anything, because the next
        // persist compares the caller's form of the message.
        for (const { message, json } of kept) savedMessages.set(message.id, json)
      }),

    rememberDimensions: (id: string, width: number, height: number) =>
      queue.mutate(async () => {
        if (await removals.isRemoved(id)) return
        const message = await stored(id)
        if (!message?.attachment || (message.attachment.width && message.attachment.height)) return
        await driver.batch([put({ ...message, attachment: { ...message.attachment, width, height } })])
      }),

    historyBytes: async (): Promise<number> => {
      queue.check()
      const [row] = await driver.all('historyStats')
      return Number(row?.bytes ?? 0)
    },

    /** The files that belong to a message: of the attachment, its soundtrack and its link preview. */
    async filesOf(id: string, attachment: Message['attachment']) {
      // Without an attachment from the caller this depends on the stored row, so it has to run
      // before the message is deleted.
      const file = attachment ?? (await stored(id))?.attachment
      const { soundtrack } = file ?? {}
      return [
        ...(file ? [mediaKey(id, file.mimeType)] : []),
        ...(soundtrack ? [mediaKey(soundtrackOf(id), soundtrack.mimeType)] : []),
      ]
    },
  }
}
