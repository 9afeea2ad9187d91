/*
 * Reads, chooses, merges and remembers the pictures of a room within fixed limits. Choosing works
 * on messages, before anything is read; merging and remembering work on data already read, by
 * message id. The memory belongs to one room and hands out tokens, so that slow work begun before
 * a clear can't write into it afterwards. A last step fits the pictures into one request.
 */
import type { BrainImage } from '../../../../supabase/functions/_brain/rules/wire.ts'
import type { Message } from '../../../messaging/index.ts'

/** A picture of a room, readable for its agents. */
export type RoomImage = BrainImage & { conversationId: string }

const MOST = 8
const MOST_BYTES = 5_242_880
const MOST_CHARACTERS = 16_777_216
/**
 * Base64 makes four characters of three bytes: 4 × 1,747,627 + 1,024 = 6,991,532, where the 1,024
 * leave room for the header. Longer data URIs are turned away before they are decoded.
 */
const LONGEST_DATA_URI = 4 * Math.ceil(MOST_BYTES / 3) + 1024

/** Base64 text, or nothing when the picture is too large or can't be read. */
export async function readAiRoomImageData(uri: string, fetch = globalThis.fetch): Promise<string> {
  if (
    !/^(blob:|data:|ruvo-media:\/\/cache\/)/.test(uri) ||
    (uri.startsWith('data:') && uri.length > LONGEST_DATA_URI)
  )
    return ''
  try {
    const response = await fetch(uri)
    const bytes = new Uint8Array(await response.arrayBuffer())
    return response.ok && bytes.length && bytes.length <= MOST_BYTES ? base64(bytes) : ''
  } catch {
    return ''
  }
}

export async function base64(bytes: Uint8Array<ArrayBuffer>): Promise<string> {
  const url = await new Promise<string>((resolve) => {
    const reader = new FileReader()
    reader.addEventListener('load', () => resolve(reader.result as string))
    reader.readAsDataURL(new Blob([bytes]))
  })
  return url.slice(url.indexOf(',') + 1)
}

/** Of the room's photos, those that were meant first, then the newest. */
export function selectRoomImageMessages(
  roomId: string,
  messages: readonly Message[],
  preferred: readonly string[],
  limit = MOST,
): Message[] {
  // With p3 and p1 preferred, they rank 0 and 1 and everything else 2, so the others are ordered
  // by date, then by id.
  const rank = (id: string) => {
    const at = preferred.indexOf(id)
    return at < 0 ? preferred.length : at
  }
  const found = messages
    .filter(
      ({ kind, attachment, conversationId }) => conversationId === roomId && kind === 'image' && attachment,
    )
    .toSorted(
      (a, b) =>
        rank(a.id) - rank(b.id) ||
        b.createdAt.localeCompare(a.createdAt) ||
        (a.id < b.id ? 1 : a.id > b.id ? -1 : 0),
    )
  const distinct = [...new Map(found.map((message) => [message.id, message])).values()]
  // The limit is held between 0 and 8: -1 gives none, 20 gives eight.
  return distinct.slice(0, Math.max(0, Math.min(limit, MOST)))
}

export function mergeAiRoomImages(roomId: string, ...lists: (readonly RoomImage[])[]): RoomImage[] {
  const kept = new Map<string, RoomImage>()
  for (const image of lists.flat()) {
    if (image.conversationId === roomId && image.id && image.data && !kept.has(image.id))
      kept.set(image.id, image)
  }
  return [...kept.values()]
}

/** What was seen in this room lately, for as long as the account stays. */
export class AiRoomImageContext {
  readonly roomId: string
  private readonly isCurrent: () => boolean
  private images: readonly RoomImage[] = []
  /** New when all is forgotten: work from before can no longer write. */
  private generation = {}

  constructor(roomId: string, currentScope: () => boolean) {
    this.roomId = roomId
    this.isCurrent = currentScope
  }

  current = () => (this.isCurrent() ? this.images : [])
  capture = () => this.generation
  owns = (token: object) => this.isCurrent() && token === this.generation

  restore(token: object, images: readonly RoomImage[]) {
    if (this.owns(token)) this.images = mergeAiRoomImages(this.roomId, this.images, images).slice(0, MOST)
  }
  remember(token: object, images: readonly RoomImage[]) {
    // The given pictures go first, so the cut at eight falls on those remembered before.
    if (this.owns(token)) this.images = mergeAiRoomImages(this.roomId, images, this.images).slice(0, MOST)
  }
  clear() {
    // Tokens are compared by identity, so a new empty object is enough to outdate those handed
    // out.
    this.generation = {}
    this.images = []
  }
}

/** As many as one request may carry, those that were meant first. */
export function imagesForRequest(images: readonly RoomImage[], selected: readonly string[]): BrainImage[] {
  const isMeant = ({ id }: RoomImage) => selected.includes(id)
  const taken: BrainImage[] = []
  let length = 0
  for (const image of [...images.filter(isMeant), ...images.filter((one) => !isMeant(one))]) {
    const { id, data, mimeType } = image
    // Goes on instead of ending the loop: a picture that is too large is passed over, and a
    // smaller one after it may still fit.
    if (taken.length >= MOST || length + data.length > MOST_CHARACTERS) continue
    length += data.length
    taken.push({ id, data, mimeType })
  }
  return taken
}
