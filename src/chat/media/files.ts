// Files of an open chat: what is in view is fetched and kept by itself, anything else is lent to whoever asks.
import type { Message, MountedMessenger } from '../../messaging/index.ts'

/** When nothing in view is missing, the newest are fetched: they are looked at first. */
const NEWEST = 8

export type LentFile = {
  message: Message
  uri: string
  /** Some films carry their sound in a file of its own. */
  soundtrackUri: string | undefined
  /** To be called once the file is no longer shown. */
  release: () => void
}

export type Files = ReturnType<typeof createFiles>

export function createFiles({
  conversationId,
  messenger,
  messages,
}: {
  conversationId: string
  messenger: Pick<
    MountedMessenger,
    'hydrateConversationMedia' | 'restoreConversationAttachment' | 'foundation'
  >
  messages: () => readonly Message[]
}) {
  let inView: readonly Message[] = []
  let showing: AbortController | null = null
  let asked = ''
  /** What is on screen must not be evicted by what comes in. */
  let pins = new Map<string, () => void>()

  function pin() {
    const cache = messenger.foundation?.caches.activeLocalCache()
    const next = new Map<string, () => void>()
    for (const { id, attachment } of showing ? inView : []) {
      if (!attachment || !cache) continue
      next.set(id, pins.get(id) ?? cache.pin(id, attachment.mimeType))
      pins.delete(id)
    }
    for (const unpin of pins.values()) unpin()
    pins = next
  }

  /** Once for each state of things: a file that can't be had is asked for again when something has changed. */
  function fetchMissing() {
    if (!showing) return
    const newest = messages().slice(-NEWEST).toReversed()
    const wanted = [...new Set([...inView, ...newest])].filter(isMissing).map(({ id }) => id)
    const key = wanted.join()
    if (key === asked) return
    asked = key
    const options = { signal: showing.signal, priorityMessageIds: wanted }
    if (wanted.length) void messenger.hydrateConversationMedia(conversationId, options).catch(() => {})
  }

  return {
    /** Of the rows that stand in view now. */
    inView(seen: readonly Message[]) {
      inView = seen
      pin()
      fetchMissing()
    },
    messagesChanged: fetchMissing,
    /** The line is back, or somebody came back: what failed may succeed now. */
    tryAgain() {
      asked = ''
      fetchMissing()
    },

    /** A readable file of this computer. Nothing else restores one. */
    async take(messageId: string, options: { signal?: AbortSignal } = {}): Promise<LentFile> {
      const { message, release } = await messenger.restoreConversationAttachment(
        conversationId,
        messageId,
        options,
      )
      const { localUri: uri, soundtrack } = message.attachment ?? {}
      if (uri) return { message, uri, soundtrackUri: soundtrack?.localUri, release }
      release()
      throw new Error('room_media_source_unavailable')
    },

    /** While the chat is on screen. */
    show(): () => void {
      const mine = (showing = new AbortController())
      asked = ''
      fetchMissing()
      return () => {
        mine.abort()
        showing = null
        pin()
      }
    },
  }
}

const isMissing = ({ kind, attachment }: Message) =>
  kind !== 'document' &&
  !!attachment?.encryptedPath &&
  !attachment.isBroken &&
  (!attachment.localUri || (!!attachment.soundtrack && !attachment.soundtrack.localUri))
