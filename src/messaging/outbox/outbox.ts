import type { MessageWrites } from '../backend/messageWrites.ts'
import { isDiskFull, type CacheSessions, type LocalCache } from '../cache/index.ts'
import { isReady, ready, type Sealer } from '../crypto/index.ts'
import type { ConversationKeys } from '../keys/index.ts'
import type {
  FileUpload,
  FileUploadState,
  MediaService,
  OpenFileSource,
  TransferProgresses,
} from '../transfer/index.ts'
import type { Message } from '../types.ts'
import {
  goesBehind,
  isDue,
  isForwarded,
  laneOf,
  LANES,
  messageIdsOf,
  stagedFilesOf,
  type Lane,
} from './entries.ts'
import { createHolds } from './holds.ts'
import { createPreparing, sealPayload } from './preparing.ts'
import { createSending } from './sending.ts'
import { createStaging } from './staging.ts'
import type { Outbox, OutboxEntry, OutboxItem } from './types.ts'

/** On the cache as it is, once more, and on a fresh one, once more. */
const ATTEMPTS_TO_STORE = 4
/** Stands in the place of an entry's attempts while its files are moving. */
const ON_ITS_WAY = -1

const NO_SPACE = 'На диске не осталось места. Освободите его и отправьте ещё раз.'

type Runner = { requested: boolean; force: boolean; done: Promise<void> }

export function createOutbox({
  caches,
  keys,
  writes,
  media,
  uploadFile,
  openSource,
  progresses,
  sealer,
  fetch,
  now,
}: {
  caches: CacheSessions
  keys: Pick<ConversationKeys, 'sendingKey' | 'knownSendingKey'>
  writes: Pick<
    MessageWrites,
    'areSent' | 'insertEncryptedMessage' | 'insertEncryptedMessageBatch' | 'updateEncryptedMessage'
  >
  media: MediaService
  uploadFile: (upload: FileUpload) => Promise<FileUploadState>
  openSource: OpenFileSource
  progresses: Pick<TransferProgresses, 'setFileTransferProgress'>
  sealer: Sealer
  fetch: typeof globalThis.fetch
  now: () => number
}): Outbox {
  const listeners = new Set<(messages: Message[]) => void>()
  const runners = new WeakMap<LocalCache, Map<Lane, Runner>>()
  /** How many attempts an entry had when the listeners last heard of it. */
  const reported = new Map<string, number>()
  /** Caches that failed to write. The shell mends what it can, so only the second time counts. */
  const troubled = new WeakSet<LocalCache>()
  const holds = createHolds()
  const stage = createStaging({ fetch, openSource })
  const prepare = createPreparing({ openSource, media, uploadFile, sealer })
  const send = createSending({ caches, keys, writes, prepare, holds, report, uploading, now })

  const entriesOf = (cache: LocalCache) => cache.outbox() as Promise<OutboxEntry[]>
  const entryOf = (cache: LocalCache, entryId: string) => cache.queued(entryId) as OutboxEntry | undefined

  function report(cache: LocalCache, messages: readonly Message[]) {
    if (caches.activeLocalCache() !== cache) return
    for (const listener of listeners)
      listener(
        messages.map((message) => ({
          ...message,
          attachment: message.attachment && { ...message.attachment },
        })),
      )
  }

  function uploading(cache: LocalCache, entry: OutboxEntry, message: Message, fraction?: number) {
    if (fraction !== undefined)
      progresses.setFileTransferProgress(message.id, { direction: 'upload', fraction })
    // What had failed before would otherwise be called so until its end.
    if (!entry.attempts || reported.get(entry.id) === ON_ITS_WAY) return
    reported.set(entry.id, ON_ITS_WAY)
    report(
      cache,
      entry.items.map((item) => ({ ...item.message, status: 'sending' })),
    )
  }

  /** How an entry stands, told once for each change of it. */
  async function reportEntry(cache: LocalCache, entry: OutboxEntry) {
    if (reported.get(entry.id) === entry.attempts) return
    reported.set(entry.id, entry.attempts)
    const messages = entry.items.map(async ({ message }): Promise<Message> => {
      const { attachment, id } = message
      const localUri =
        attachment && ((await cache.media(id, attachment.mimeType, attachment.size)) ?? undefined)
      return {
        ...message,
        status: entry.attempts ? 'failed' : 'sending',
        attachment: attachment && { ...attachment, localUri },
      }
    })
    report(cache, await Promise.all(messages))
  }

  async function runLane(cache: LocalCache, lane: Lane, runner: Runner) {
    const attempted = new Set<string>()
    try {
      while (runner.requested && caches.activeLocalCache() === cache) {
        const { force } = runner
        runner.requested = false
        runner.force = false
        if (force) attempted.clear() // the network is back, perhaps since the last attempt failed
        await runPass(cache, lane, force, attempted)
      }
    } finally {
      // In the same step as the last look at `requested`: a request in between would be lost.
      runners.get(cache)?.delete(lane)
    }
  }

  async function runPass(cache: LocalCache, lane: Lane, force: boolean, attempted: Set<string>) {
    /** Conversations with a text that must go first. */
    const waiting = new Set<string>()
    const entries = await entriesOf(cache)
    const ids = entries.filter((entry) => laneOf(entry) === lane).map((entry) => entry.id)
    // After a start nobody may know of them yet, and those before them may take long.
    for (const id of ids) {
      const entry = entryOf(cache, id)
      if (entry) await reportEntry(cache, entry)
    }
    for (const id of ids) {
      // As it stands now: it may have been changed or taken back while those before it were on their way.
      const entry = entryOf(cache, id)
      if (!entry) continue
      if (caches.activeLocalCache() !== cache) return
      if (entries.some((other) => goesBehind(entry, other) && entryOf(cache, other.id))) continue
      const held = [entry.room, ...messageIdsOf(entry)]
      const later = attempted.has(id) || holds.isHeld(held) || (!force && !isDue(entry, now()))
      if (later || (lane === 'text' && waiting.has(entry.room))) {
        if (!entry.committed) waiting.add(entry.room)
        continue
      }
      attempted.add(id)
      if ((await holds.working(held, () => attempt(cache, entry))) === 'waiting') waiting.add(entry.room)
    }
  }

  async function attempt(cache: LocalCache, entry: OutboxEntry) {
    const outcome = await send(cache, entry)
    for (const id of messageIdsOf(entry)) progresses.setFileTransferProgress(id)
    if (outcome === 'waiting') {
      const left = entryOf(cache, entry.id)
      if (left) await reportEntry(cache, left)
    } else {
      reported.delete(entry.id)
      if (isForwarded(entry)) flushSoon() // others may have waited for it, in any lane
    }
    return outcome
  }

  function runLaneOf(cache: LocalCache, lane: Lane, force: boolean): Promise<void> {
    const lanes = runners.get(cache) ?? new Map<Lane, Runner>()
    runners.set(cache, lanes)
    const running = lanes.get(lane)
    if (running) {
      running.requested = true
      running.force ||= force
      return running.done
    }
    const runner: Runner = { requested: true, force, done: Promise.resolve() }
    lanes.set(lane, runner)
    const run = async () => {
      try {
        await runLane(cache, lane, runner)
      } catch (error) {
        if (isCacheFailure(error)) await afterTrouble(cache).catch(() => null) // the next flush tries again
      }
    }
    runner.done = run()
    return runner.done
  }

  async function flushOutbox(force = false) {
    const cache = await caches.getLocalCache() // at a start it is still being opened
    if (!cache) return
    await ready()
    await Promise.all(LANES.map((lane) => runLaneOf(cache, lane, force)))
  }

  /** Without waiting: lanes report for themselves. */
  const flushSoon = (force?: boolean) => void flushOutbox(force).catch(() => {})

  /** A text whose key is at hand is sealed at once, so that a single write stands between it and its way. */
  function newItem(message: Message): OutboxItem {
    const key = isReady() && !message.attachment && keys.knownSendingKey(message.conversationId)
    return key ? { message, envelope: sealPayload(message, key) } : { message }
  }

  async function store(cache: LocalCache, messages: readonly Message[]) {
    const order = cache.nextOutboxOrder()
    const staged: Message[] = []
    try {
      for (const message of messages) staged.push(await stage(cache, message))
      const [{ id, conversationId, attachment }] = staged
      const entry: OutboxEntry = {
        id: attachment?.album?.id ?? id,
        room: conversationId,
        order,
        items: staged.map((message) => newItem(withoutUri(message))),
        attempts: 0,
        nextAttempt: 0,
      }
      reported.set(entry.id, 0) // whoever wrote it knows
      return { staged, isKept: await cache.putOutbox(entry) }
    } catch (error) {
      for (const { id, mime } of stagedFilesOf(staged)) await cache.discardMedia(id, mime).catch(() => {})
      throw error
    }
  }

  /** Where to try again after a cache failed to write: a fresh one takes over what the old one held. */
  async function afterTrouble(cache: LocalCache) {
    if (!cache.valid) return caches.getLocalCache(cache.userId)
    if (troubled.has(cache)) return caches.replaceLocalCache(cache)
    troubled.add(cache)
    return cache
  }

  /** Null when there is no cache to keep them in. */
  async function keep(messages: readonly Message[]) {
    let cache = await caches.getLocalCache(messages[0].senderId)
    for (let attempt = 1; cache; attempt += 1) {
      try {
        const { staged, isKept } = await store(cache, messages)
        if (staged.some(({ attachment }) => attachment)) report(cache, staged)
        return { cache, isKept }
      } catch (error) {
        if (isDiskFull(error)) throw new Error(NO_SPACE, { cause: error })
        if (!isCacheFailure(error) || attempt === ATTEMPTS_TO_STORE) throw error
        cache = await afterTrouble(cache)
      }
    }
    return null
  }

  /** With a full disk a message may leave at once. One that can't would be lost with the next end of the application. */
  async function sendUnkept(cache: LocalCache, messages: readonly Message[]) {
    await flushOutbox(true) // what waits before it holds it up
    const ids = messages.map(({ id }) => id)
    await holds.hold(ids, async () => {
      const left = (await entriesOf(cache)).find((entry) => messageIdsOf(entry).includes(ids[0]))
      if (!left) return
      cache.forgetOutbox(left.id)
      throw new Error(NO_SPACE)
    })
  }

  async function removeItems(cache: LocalCache, messageIds: ReadonlySet<string>) {
    for (const entry of await entriesOf(cache)) {
      const gone = entry.items.filter(({ message }) => messageIds.has(message.id))
      if (!gone.length) continue
      const items = entry.items.filter((item) => !gone.includes(item))
      await (items.length ? cache.putOutbox({ ...entry, items }) : cache.removeOutbox(entry.id))
      for (const { id, mime } of stagedFilesOf(gone.map(({ message }) => message)))
        await cache.discardMedia(id, mime).catch(() => {})
    }
  }

  async function cancelQueuedMessages(ids: readonly string[], serverStep = async () => {}) {
    const work = holds.hold(ids, async () => {
      await serverStep()
      const cache = await caches.getLocalCache()
      if (cache) await removeItems(cache, new Set(ids))
    })
    await work.finally(() => flushSoon()) // others may have waited behind these
  }

  return {
    async enqueueMessages(messages) {
      const [{ conversationId }] = messages
      // Whoever changes one or clears the chat before it stands in the outbox waits until it does.
      const names = [conversationId, ...messages.map(({ id }) => id)]
      const kept = await holds.working(names, () => keep(messages))
      if (!kept) return false
      if (kept.isKept) flushSoon()
      else await sendUnkept(kept.cache, messages)
      return true
    },

    flushOutbox,

    async editQueuedText(message, envelope) {
      const { id, senderId, editedAt, plaintext } = message
      const cache = await caches.getLocalCache(senderId)
      if (!cache) return false
      const edited = await holds.hold([id], async () => {
        const entry = (await entriesOf(cache)).find((other) => messageIdsOf(other).includes(id))
        const item = entry?.items.find((other) => other.message.id === id)
        if (!entry || !item) return false
        if (item.message.kind !== 'text' || item.message.senderId !== senderId || !editedAt)
          throw new Error('outbox_edit_invalid')
        const next: Message = { ...item.message, plaintext, editedAt, status: 'sending' }
        // The first envelope may have reached the service already. Without one, the new text is sealed when it goes.
        const seal = item.envelope && { edit: { envelope, editedAt } }
        const changed: OutboxItem = { ...item, message: next, ...seal }
        const items = entry.items.map((other) => (other === item ? changed : other))
        await cache.putOutbox({ ...entry, items, attempts: 0, nextAttempt: 0 })
        report(cache, [changed.message])
        return true
      })
      if (edited) flushSoon(true)
      return edited
    },

    cancelQueuedMessages,

    async cancelQueuedRoom(conversationId, serverStep) {
      const underWay = holds.workedOnWith(conversationId)
      const cache = await caches.getLocalCache()
      const entries = cache ? await entriesOf(cache) : []
      const ids = entries.filter(({ room }) => room === conversationId).flatMap(messageIdsOf)
      // What is written meanwhile waits, too: the service would clear it with the rest.
      await cancelQueuedMessages([conversationId, ...underWay, ...ids], serverStep)
    },

    observeOutbox(listener) {
      listeners.add(listener)
      reported.clear() // the new listener hears of everything once
      return () => void listeners.delete(listener)
    },
  }
}

/** The address of a file holds for this session of the cache only. */
const withoutUri = (message: Message): Message =>
  message.attachment ? { ...message, attachment: { ...message.attachment, localUri: undefined } } : message

/** The shell's own failures, as a full disk or a damaged database; not a conversation that is gone. */
const isCacheFailure = (error: unknown) =>
  error instanceof Error && /cache_(operation_failed|unavailable|session_changed)/.test(error.message)
