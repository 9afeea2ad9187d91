import { codeOf, statusOf } from '../../service/errors.ts'
import { MessageGoneError, type EncryptedMessageInput, type MessageWrites } from '../backend/messageWrites.ts'
import { isDiskFull, type CacheSessions, type LocalCache } from '../cache/index.ts'
import type { ConversationKeys } from '../keys/index.ts'
import type { Message } from '../types.ts'
import { afterFailure, messageIdsOf, stagedFilesOf } from './entries.ts'
import type { Holds } from './holds.ts'
import { OriginalMissingError, type Preparation, type SealedItem } from './preparing.ts'
import type { OutboxEntry, OutboxItem } from './types.ts'

/** "waiting": later texts of the same conversation must wait as well. */
export type Outcome = 'done' | 'waiting'

export function createSending({
  caches,
  keys,
  writes,
  prepare,
  holds,
  report,
  uploading,
  now,
}: {
  caches: Pick<CacheSessions, 'activeLocalCache'>
  keys: Pick<ConversationKeys, 'sendingKey'>
  writes: Pick<
    MessageWrites,
    'areSent' | 'insertEncryptedMessage' | 'insertEncryptedMessageBatch' | 'updateEncryptedMessage'
  >
  prepare: (item: OutboxItem, preparation: Preparation) => Promise<SealedItem>
  holds: Holds
  report: (cache: LocalCache, messages: readonly Message[]) => void
  uploading: (
    cache: LocalCache,
    entry: OutboxEntry,
    ...progress: Parameters<Preparation['uploading']>
  ) => void
  now: () => number
}) {
  /** Gives the messages with the times that they got at the service. */
  async function insert(senderId: string, items: SealedItem[]): Promise<SealedItem[]> {
    const rows = items.map((item) => rowOf(senderId, item))
    try {
      const times = await (rows.length === 1
        ? writes.insertEncryptedMessage(rows[0])
        : writes.insertEncryptedMessageBatch(rows))
      return items.map((item) => ({ ...item, message: { ...item.message, ...times.get(item.message.id) } }))
    } catch (error) {
      // The id is ours, so the row is too: it was sent before the last end of the application, and edited since.
      if (codeOf(error) !== '23505') throw error
      return items
    }
  }

  /** An album goes without the photos whose files are gone. */
  async function giveUp(cache: LocalCache, items: readonly OutboxItem[]) {
    const messages = items.map(({ message }): Message => ({ ...message, status: 'failed' }))
    await cache.persist([], { [messages[0].conversationId]: messages })
    report(cache, messages)
  }

  /** Takes an entry out of the outbox and leaves its messages in the history. */
  async function finish(cache: LocalCache, { id, items }: OutboxEntry, status: 'sent' | 'failed') {
    const messages = items.map(({ message }): Message => ({ ...message, status }))
    const unlessSpared = (error: unknown) => {
      if (status === 'failed' || !isDiskFull(error)) throw error
    }
    await cache.persist([], { [messages[0].conversationId]: messages }).catch(unlessSpared)
    await cache.removeOutbox(id, stagedFilesOf(messages)).catch((error: unknown) => {
      unlessSpared(error)
      cache.forgetOutbox(id) // sent again after a restart, it is recognised by the service
    })
    report(cache, messages)
  }

  async function send(cache: LocalCache, begun: OutboxEntry): Promise<Outcome> {
    const ids = messageIdsOf(begun)
    const roomEpoch = cache.roomEpoch(begun.room)
    let entry = begun
    const isCurrent = () =>
      caches.activeLocalCache() === cache && cache.roomEpoch(entry.room) === roomEpoch && !holds.isHeld(ids)
    const current = () => {
      if (!isCurrent() || ids.some((id) => cache.isRemovedNow(id))) throw new Error('outbox_session_changed')
    }
    const store = async (change: Partial<OutboxEntry>) => {
      current()
      entry = { ...entry, ...change }
      await cache.putOutbox(entry)
    }

    try {
      const key = await keys.sendingKey(entry.room, cache.userId)
      if (!key) throw new Error('outbox_key_unavailable')
      const sealed: SealedItem[] = []
      const lost: OutboxItem[] = []
      for (const [at, item] of entry.items.entries()) {
        const save = (next: OutboxItem) => store({ items: entry.items.with(at, next) })
        const preparation: Preparation = {
          cache,
          key,
          current,
          save,
          uploading: (...progress) => uploading(cache, entry, ...progress),
        }
        try {
          sealed.push(await prepare(item, preparation))
        } catch (error) {
          if (!(error instanceof OriginalMissingError)) throw error
          lost.push(item)
        }
      }
      current()
      if (!sealed.length) throw new OriginalMissingError()
      if (lost.length) {
        await giveUp(cache, lost)
        await store({ items: sealed })
      }
      const sent = entry.committed ? sealed : await insert(cache.userId, sealed)
      const edited = sent.filter((item) => item.edit)
      if (edited.length) await store({ committed: true, items: sent })
      for (const { message, edit } of edited)
        await writes
          .updateEncryptedMessage({ id: message.id, senderId: cache.userId, ...edit! })
          .catch(unlessGone)
      await finish(cache, { ...entry, items: sent.map(withSealedFile) }, 'sent')
      return 'done'
    } catch (error) {
      if (!isCurrent()) return 'waiting'
      // On a full disk nobody could write down that it was sent. After a restart the service refuses its file.
      if (statusOf(error) === 403 && (await writes.areSent(ids).catch(() => false))) {
        await finish(cache, entry, 'sent')
        return 'done'
      }
      if (isFinal(error)) {
        await finish(cache, entry, 'failed')
        return 'done'
      }
      await cache.putOutbox(afterFailure(entry, now()))
      return entry.committed ? 'done' : 'waiting' // an edit that is still missing holds nobody back
    }
  }

  return send
}

function rowOf(senderId: string, item: SealedItem): EncryptedMessageInput {
  const { message, envelope } = item
  const { encryptedPath, encryptedNonce, encryptedAad } = withSealedFile(item).message.attachment ?? {}
  return {
    id: message.id,
    conversationId: message.conversationId,
    senderId,
    kind: message.kind,
    envelope,
    attachmentPath: encryptedPath,
    attachmentNonce: encryptedNonce,
    attachmentAad: encryptedAad,
    replyToId: message.replyToId,
  }
}

function withSealedFile<T extends OutboxItem>(item: T): T {
  const { message, file, chunkedFile } = item
  const sealed = chunkedFile ?? file
  if (!message.attachment || !sealed) return item
  const { path: encryptedPath, nonce: encryptedNonce, aad: encryptedAad } = sealed
  const attachment = { ...message.attachment, encryptedPath, encryptedNonce, encryptedAad }
  return { ...item, message: { ...message, attachment } }
}

/** A message that was deleted elsewhere meanwhile needs no edit. */
function unlessGone(error: unknown) {
  if (!(error instanceof MessageGoneError)) throw error
}

/** What no later attempt can change: the file is gone, or the service will never take this very content. */
const isFinal = (error: unknown) => error instanceof OriginalMissingError || /^(22|23514)/.test(codeOf(error))
