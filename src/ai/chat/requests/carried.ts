/*
 * Gathers the pictures and text documents that accompany a request and turns them into base64
 * data. Pictures come from three places: the file just sent, those restored from the room's
 * history, and those remembered from earlier requests. They are merged, remembered again and cut
 * to what one request may carry. Restored files are held only while they are read and released
 * even when reading fails.
 */
import type { BrainDocument } from '../../../../supabase/functions/_brain/rules/wire.ts'
import type { Message, Messenger } from '../../../messaging/index.ts'
import type { RoomPlace } from '../place.ts'
import { readDocumentForBrain } from './documents.ts'
import {
  AiRoomImageContext,
  imagesForRequest,
  mergeAiRoomImages,
  readAiRoomImageData,
  type RoomImage,
  selectRoomImageMessages,
} from './images.ts'
import type { Sent } from './requests.ts'

const ROOM_IMAGES = 16

/** The files that go along with requests of one room, as agents can read them. */
export function createCarriedFiles({
  place: { roomId, scope },
  messenger,
}: {
  place: Pick<RoomPlace, 'roomId' | 'scope'>
  messenger: Pick<Messenger, 'restoreConversationImages' | 'restoreConversationDocuments'>
}) {
  const seen = new AiRoomImageContext(roomId, scope.current)

  /** Pictures that the request is about, and those of the room that it may mean. */
  async function readImages(
    { text, files, replyTo }: Sent,
    sentId: string | undefined,
    history: readonly Message[],
  ) {
    const there = new Set(history.map(({ id }) => id))
    const known = seen.current().filter(({ id }) => there.has(id))
    if (known.length < seen.current().length) seen.clear() // what has left the chat is for no agent any more
    // The token has to be taken after a possible clear(), which makes earlier ones worthless: with
    // an older token, remember() below would do nothing.
    const token = seen.capture()
    const [file] = files
    const uri = file?.kind === 'image' ? file.localUri : undefined
    const data = uri && sentId ? await readAiRoomImageData(uri) : ''
    const current: RoomImage[] = data
      ? [{ conversationId: roomId, id: sentId!, data, mimeType: file.mimeType }]
      : []
    const meant = replyTo?.kind === 'image' ? [replyTo.id] : []
    // Pictures sent together with this one are preferred right after the one replied to, so newer
    // photos can't crowd them out.
    const album = history.find(({ id }) => id === sentId)?.attachment?.album?.items ?? []
    const together = album.map(({ messageId }) => messageId)
    const wanted = selectRoomImageMessages(roomId, history, [...meant, ...together]).filter(
      ({ id }) => id !== sentId,
    )
    const { images, release } = await messenger.restoreConversationImages(
      roomId,
      wanted.slice(0, ROOM_IMAGES).map(({ id }) => id),
    )
    const read: RoomImage[] = []
    try {
      for (const { id, attachment } of images) {
        const content = attachment?.localUri ? await readAiRoomImageData(attachment.localUri) : ''
        if (content && attachment) {
          read.push({ conversationId: roomId, id, data: content, mimeType: attachment.mimeType })
        }
      }
    } finally {
      release()
    }
    // The first entry for an id wins, so fresh data goes before remembered data.
    const all = mergeAiRoomImages(roomId, current, read, known)
    seen.remember(token, all)
    // A picture sent without words is itself the subject and counts as selected; with words, only
    // a picture replied to does.
    const selected = [...(text ? [] : current.map(({ id }) => id)), ...meant]
    return { images: imagesForRequest(all, selected), selected, currentId: current[0]?.id }
  }

  async function readDocuments(
    { files, replyTo }: Sent,
    sentId: string | undefined,
  ): Promise<BrainDocument[]> {
    const [file] = files
    const documents = file?.kind === 'document' && sentId ? [await readDocumentForBrain(file, sentId)] : []
    if (replyTo?.kind !== 'document') return documents
    const restored = await messenger.restoreConversationDocuments(roomId, [replyTo.id])
    try {
      const attachment = restored.documents[0]?.attachment
      // Awaited inside the try, so the file is released only after its bytes were read. If nothing
      // was restored, the attachment is undefined and this fails with "unavailable".
      return [...documents, await readDocumentForBrain(attachment, replyTo.id)]
    } finally {
      restored.release()
    }
  }

  return { readImages, readDocuments }
}
