// A press on a document fetches and opens it; the next press, while it is on its way, leaves it.
import { i18n } from '../../i18n/index.ts'
import { decodeDocumentText, documentRefusal, type Attachment, type Message } from '../../messaging/index.ts'
import type { Files } from '../media/files.ts'
import type { Viewers } from './viewers.ts'

/** Longer texts are for other programs. */
const READABLE_BYTES = 1024 ** 2

export type Documents = ReturnType<typeof createDocuments>

export function createDocuments({
  files,
  viewers,
  isShown,
}: {
  files: Pick<Files, 'take'>
  viewers: Viewers
  /** Whoever went elsewhere meanwhile finds the file on this computer, and no viewer that opens by itself. */
  isShown: () => boolean
}) {
  const coming = new Map<string, AbortController>()
  let newest = 0

  async function open({ id, attachment }: Message, signal: AbortSignal) {
    const mine = ++newest
    const isWanted = () => !signal.aborted && mine === newest && isShown()
    const name = attachment?.fileName || 'Файл'
    try {
      const { uri, message, release } = await files.take(id, { signal })
      const text = isWanted() ? await textOf(uri, message.attachment) : undefined
      if (!isWanted()) return release()
      const { mimeType, size } = message.attachment ?? {}
      viewers.open({ kind: 'document', messageId: id, name, uri, text, mimeType, size, release })
    } catch (error) {
      const said = i18n.t(`documents.${documentRefusal(error) ?? 'unavailable'}`)
      if (isWanted()) viewers.open({ kind: 'document', messageId: id, name, error: said })
    }
  }

  return {
    async press(message: Message) {
      const running = coming.get(message.id)
      if (running) return running.abort()
      const mine = new AbortController()
      coming.set(message.id, mine)
      await open(message, mine.signal)
      coming.delete(message.id)
    },
  }
}

/** Only of what is a text; nothing is lost when it can't be read as one. */
async function textOf(uri: string, attachment: Attachment | undefined) {
  const { mimeType = '', size = Infinity } = attachment ?? {}
  if (size > READABLE_BYTES || !['text/plain', 'text/csv'].includes(mimeType)) return undefined
  try {
    return decodeDocumentText(new Uint8Array(await (await fetch(uri)).arrayBuffer()))
  } catch {
    return undefined
  }
}
