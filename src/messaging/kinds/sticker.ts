// A sticker travels as an image that carries one extra record; whoever receives it needs no catalogue.
import { isRecord } from '../payloads/record.ts'
import type { Attachment, Sticker } from '../types.ts'
import { image } from './image.ts'
import type { FileRules } from './rules.ts'

const STICKER_ID = /^[a-z0-9][a-z0-9_-]{0,95}$/
const STICKER_TYPES: unknown[] = ['image/png', 'image/apng', 'image/webp', 'image/gif']

export const sticker: FileRules = {
  maxBytes: image.maxBytes,
  label: ({ sticker }) => (sticker?.emoji ? `Стикер ${sticker.emoji}` : 'Стикер'),
  // Translates the word only at the start and before a space or the end: "Стикер 😺" becomes
  // "Sticker 😺" in English. The replacement is a function so that a `$` in a translation stays as
  // it is.
  line: (text, t) => text.replace(/^Стикер(?= |$)/, () => t('stickers.message')),
  seals: ({ sticker, mimeType }) => ({ sticker: parseStickerMetadata(sticker, mimeType) }),
}

/**
 * Rebuilds the record from five checked fields, so whatever else the value holds is dropped, also
 * when sealing. One unfit field makes the whole record undefined.
 */
export function parseStickerMetadata(value: unknown, mimeType: unknown): Sticker | undefined {
  if (!isRecord(value) || !STICKER_TYPES.includes(mimeType)) return undefined
  const { version, packId, stickerId, emoji, animated } = value
  if (version !== 1 || typeof animated !== 'boolean') return undefined
  if (typeof packId !== 'string' || !STICKER_ID.test(packId)) return undefined
  if (typeof stickerId !== 'string' || !STICKER_ID.test(stickerId)) return undefined
  // Counted in UTF-16 units: 😺 alone takes 2. An empty one passes, and the label is then the bare
  // word.
  if (typeof emoji !== 'string' || emoji.length > 24) return undefined
  return { version, packId, stickerId, emoji, animated }
}

/** A caption makes a photo of it. */
export function isStickerAttachment(attachment: Attachment | undefined): boolean {
  return (
    attachment?.kind === 'image' &&
    !attachment.album &&
    !attachment.caption?.trim() &&
    !!parseStickerMetadata(attachment.sticker, attachment.mimeType)
  )
}
