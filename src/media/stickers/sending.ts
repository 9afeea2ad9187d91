import type { Attachment } from '../../messaging/index.ts'
import { stickerById } from './catalogue/index.ts'

/** A sticker as an image to be sent: whoever receives it needs no catalogue. */
export function attachmentOf(stickerId: string): Attachment {
  const sticker = stickerById.get(stickerId)
  if (!sticker) throw new Error('sticker_not_found')
  const { packId, emoji, width, height, size, asset } = sticker
  return {
    id: crypto.randomUUID(),
    kind: 'image',
    mimeType: 'image/webp',
    localUri: asset,
    width,
    height,
    size,
    sticker: { version: 1, packId, stickerId, emoji, animated: true },
  }
}
