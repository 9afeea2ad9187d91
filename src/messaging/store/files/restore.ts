// Brings sealed files back as readable ones: for what is on screen by itself, for the rest when it is asked for.
import { createTogether, type Asker } from '../../../lib/work/together.ts'
import { BrokenFileError, type AttachmentFiles, type WantedFile } from '../../backend/attachmentFiles.ts'
import type { MessageLoading } from '../../backend/messages.ts'
import { soundtrackOf, type LocalCache } from '../../cache/index.ts'
import { ready } from '../../crypto/index.ts'
import { carriers } from '../../kinds/index.ts'
import type { TransferProgresses } from '../../transfer/index.ts'
import type { Attachment, Message } from '../../types.ts'
import type { Chats } from '../chats.ts'
import type { Holds } from '../holds.ts'
import { isExpired } from '../windows/merge.ts'

const AT_ONCE = 3
const DEADLINE_MS = 4000
/** So many files may be asked for together: each stays readable until all are released. */
const MOST = { image: 8, document: 4 }

type Stage = 'history' | 'key' | 'source' | 'cache'

const CODES: Record<Stage, string> = {
  history: 'room_media_history_timeout',
  key: 'room_media_key_unavailable',
  source: 'room_media_source_unavailable',
  cache: 'room_media_cache_unavailable',
}

/**
 * Its message is a code from CODES, not a sentence for people. The cause matters: giveUp looks
 * there for a BrokenFileError.
 */
class MediaRestoreError extends Error {
  readonly roomMediaStage: Stage
  constructor(stage: Stage, cause?: unknown) {
    super(CODES[stage], { cause })
    this.name = 'MediaRestoreError'
    this.roomMediaStage = stage
  }
}

/** A readable copy that stays on this computer until it is released. */
export type RestoredAttachment = { message: Message; release: () => void }

export function createMediaRestore({
  chats,
  holds,
  messages,
  files,
  progresses,
  keyOf,
  cache,
  now,
}: {
  chats: Chats
  holds: Holds
  messages: MessageLoading
  files: AttachmentFiles
  progresses: TransferProgresses
  keyOf: (conversationId: string) => Promise<Uint8Array | null>
  cache: () => LocalCache | null
  now: () => number
}) {
  // Keyed by fileId, so a message's main file and its soundtrack are fetched apart.
  const restoring = createTogether<string>()

  async function find(conversationId: string, messageId: string): Promise<Message> {
    const shown = chats.message(conversationId, messageId)
    const message =
      shown ??
      (await messages
        .loadEncryptedMessageById(conversationId, messageId, DEADLINE_MS)
        .catch((error: unknown) => {
          throw new MediaRestoreError('history', error)
        }))
    // Holds for a message from the window as well as a loaded one: without an attachment, expired
    // or just deleted, it has no file to give. holds.deleted also stops an answer that was on its
    // way when the message was deleted.
    const isGone = !message?.attachment || isExpired(message, now()) || holds.deleted.has(messageId)
    if (isGone) throw new MediaRestoreError('source')
    return message
  }

  /** Those who want the same file share its way here. */
  const uriOf = (file: WantedFile, asker: Asker) =>
    restoring(file.fileId, asker, async ({ signal, progress }) => {
      // A copy that is already here needs no key, so a chat whose key is missing can still show
      // it.
      const known = await files.known(file)
      if (known) return known
      // A failed lookup and a missing key end the same way, as stage 'key'.
      const key = await keyOf(file.conversationId).catch(() => null)
      if (!key) throw new MediaRestoreError('key')
      const told = (bytes: number, total: number) => {
        // Goes by the message's id, not fileId, so a soundtrack's progress shows on its message
        // too: 512 of 2048 bytes gives 0.25.
        progresses.setFileTransferProgress(file.id, { direction: 'download', fraction: bytes / total })
        progress(bytes, total)
      }
      try {
        // The first part may take long: whoever asked sees at once that it is coming, and doesn't press again.
        progresses.setFileTransferProgress(file.id, { direction: 'download', fraction: 0 })
        return await files.restore({ ...file, signal, progress: told }, key)
      } catch (error) {
        const isOfCache = error instanceof Error && error.message.includes('cache_')
        throw new MediaRestoreError(isOfCache ? 'cache' : 'source', error)
      } finally {
        // Clears the mark whichever way it ended, or a failed file would still seem to be coming.
        progresses.setFileTransferProgress(file.id)
      }
    })

  // Gives back a changed copy and writes no message state; show does that afterwards. The asker's
  // progress follows the main file alone, while the signal goes along to both.
  async function restored(message: Message, { signal, progress }: Asker = {}): Promise<Message> {
    const { id, conversationId, expiresAt, attachment } = message
    if (!attachment) return message
    const { soundtrack } = attachment
    const shared = { conversationId, id, expiresAt }
    // Once there is an encryptedPath, uriOf is asked even if a localUri stands in the state.
    const isOwnFile = !attachment.encryptedPath && attachment.localUri // still on its way out
    const localUri = isOwnFile || (await uriOf({ ...shared, fileId: id, attachment }, { signal, progress }))
    const trackUri =
      soundtrack &&
      (soundtrack.localUri ||
        (await uriOf({ ...shared, fileId: soundtrackOf(id), attachment: soundtrack }, { signal })))
    return { ...message, attachment: withUris(attachment, localUri, trackUri) }
  }

  // The message may have changed during the fetch, so just the file addresses go into the copy
  // that is in the state now.
  function show({ id, conversationId, attachment }: Message) {
    if (!attachment) return
    chats.changeMessage(conversationId, id, (copy) =>
      copy.attachment
        ? {
            ...copy,
            attachment: withUris(copy.attachment, attachment.localUri, attachment.soundtrack?.localUri),
          }
        : copy,
    )
  }

  /** Whoever opens it still tries once more. */
  function giveUp({ id, conversationId }: Message, error: unknown) {
    // Only a broken file is marked, and hydrating then passes it over. A missing key or another
    // failure leaves the message unmarked, so the next round tries again.
    if (!(error instanceof MediaRestoreError && error.cause instanceof BrokenFileError)) return
    chats.changeMessage(conversationId, id, (copy) =>
      copy.attachment ? { ...copy, attachment: { ...copy.attachment, isBroken: true } } : copy,
    )
  }

  async function restoreConversationAttachment(
    conversationId: string,
    messageId: string,
    { signal, progress }: Asker = {},
  ): Promise<RestoredAttachment> {
    await ready() // files are named by it
    const message = await find(conversationId, messageId)
    const { mimeType = '', soundtrack } = message.attachment ?? {}
    // Pinned before the fetch, so no moment is left between the copy's arrival and its hold.
    // Without a cache there is nothing to pin, and release skips the empty places.
    const pins = [
      cache()?.pin(messageId, mimeType),
      soundtrack && cache()?.pin(soundtrackOf(messageId), soundtrack.mimeType),
    ]
    // Emptying the list makes a second release do nothing.
    const release = () => pins.splice(0).forEach((unpin) => unpin?.())
    try {
      const copy = await restored(message, { signal, progress })
      // An abort that came as the files arrived ends here, before show: the pins go and the caller
      // gets stage 'source' with the abort as its cause.
      signal?.throwIfAborted()
      show(copy)
      return { message: copy, release }
    } catch (error) {
      release()
      throw error instanceof MediaRestoreError ? error : new MediaRestoreError('source', error)
    }
  }

  /** Readable copies of several files of one kind. What can't be had is missing among them. */
  async function restoreAll(conversationId: string, messageIds: readonly string[], kind: keyof typeof MOST) {
    // Repeats go before the count: nine image ids with one named twice are eight, and pass.
    const ids = [...new Set(messageIds)]
    if (ids.length > MOST[kind]) throw new Error(`room_${kind}_page_too_large`)
    // Waits for all of them even if one fails, or the pins of the copies that did arrive would be
    // out of release's reach.
    const tried = await Promise.allSettled(ids.map((id) => restoreConversationAttachment(conversationId, id)))
    const copies = tried.flatMap((result) => (result.status === 'fulfilled' ? [result.value] : []))
    // A file of another kind is left out of messages, yet release still covers its pins, as it
    // goes by copies.
    return {
      messages: copies.map(({ message }) => message).filter((message) => message.kind === kind),
      release: () => copies.splice(0).forEach((copy) => copy.release()),
    }
  }

  return {
    restoreConversationAttachment,

    async restoreConversationImages(conversationId: string, messageIds: readonly string[]) {
      const { messages: images, release } = await restoreAll(conversationId, messageIds, 'image')
      return { images, release }
    },

    async restoreConversationDocuments(conversationId: string, messageIds: readonly string[]) {
      const { messages: documents, release } = await restoreAll(conversationId, messageIds, 'document')
      return { documents, release }
    },

    /** Fills in the files that are missing on screen; documents wait until somebody opens them. */
    async hydrateConversationMedia(
      conversationId: string,
      { signal, priorityMessageIds }: { signal?: AbortSignal; priorityMessageIds?: readonly string[] } = {},
    ) {
      // A missing soundtrack counts too, even when the main file is there.
      const isMissing = ({ kind, attachment }: Message) =>
        kind !== 'document' &&
        !!attachment &&
        !attachment.isBroken &&
        (!attachment.localUri || (!!attachment.soundtrack && !attachment.soundtrack.localUri))
      const window = chats.window(conversationId)
      // Ids given by the caller keep their order, and those outside the window drop out. Otherwise
      // the window is turned newest first, and the stable sort keeps that order among equal
      // urgency: photo a, video b, photo c gives c, a, b.
      const wanted = priorityMessageIds
        ? priorityMessageIds.flatMap((id) => window.find((message) => message.id === id) ?? [])
        : window.toReversed().toSorted((a, b) => urgency(a) - urgency(b))
      const queue = wanted.filter(isMissing)
      const next = async () => {
        // Taken off before any wait, so no two lanes get the same entry.
        const listed = queue.shift()
        // Others may have brought it meanwhile, or found out that there is nothing to bring.
        const message = listed && chats.message(conversationId, listed.id)
        // One that can't be had, or not now, keeps nobody from the others.
        if (message && isMissing(message) && !signal?.aborted)
          await restored(message).then(show, (error) => giveUp(message, error))
      }
      // An abort stops new files, but one that has begun runs on, as restored gets no signal here.
      const lane = async () => {
        while (queue.length && !signal?.aborted) await next()
      }
      // The most urgent file goes first and alone. Five files go as one, then three together, then
      // the last when a lane is free.
      await next()
      await Promise.all(Array.from({ length: AT_ONCE }, lane))
    },
  }
}

const urgency = ({ attachment }: Message) => (attachment ? carriers[attachment.kind].fetchOrder : 0)

/**
 * Without a new address the old one stays. A mark left by giveUp is cleared, since the file could
 * be had after all.
 */
function withUris(attachment: Attachment, localUri?: string, trackUri?: string): Attachment {
  const { soundtrack } = attachment
  return {
    ...attachment,
    isBroken: undefined,
    localUri: localUri ?? attachment.localUri,
    soundtrack: soundtrack && { ...soundtrack, localUri: trackUri ?? soundtrack.localUri },
  }
}
