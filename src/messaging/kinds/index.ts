// One file for each kind of message. A new one gets its file, its line below and its body in the chat's bubbles.
import type { Translate } from '../../i18n/index.ts'
import type { Attachment, AttachmentKind, FileVariety, Message, MessageVariety } from '../types.ts'
import { audio } from './audio.ts'
import { document } from './document.ts'
import { image } from './image.ts'
import type { CarrierRules, FileRules, MessageRules } from './rules.ts'
import { isStickerAttachment, sticker } from './sticker.ts'
import { text } from './text.ts'
import { video } from './video.ts'
import { isVideoNote, videoNote } from './videoNote.ts'

export type { OwnFields } from './rules.ts'
export { isStickerAttachment, parseStickerMetadata } from './sticker.ts'
export { isVideoNote, parseVideoNote, VIDEO_NOTE_MAX_BYTES, VIDEO_NOTE_MAX_DURATION_MS } from './videoNote.ts'

/** As the service stores them. */
export const carriers: Record<AttachmentKind, CarrierRules> = { image, video, audio, document }
const files: Record<FileVariety, FileRules> = { ...carriers, sticker, videoNote }
const messages: Record<MessageVariety, MessageRules> = { ...files, text }

function fileVariety(attachment: Attachment): FileVariety {
  if (isStickerAttachment(attachment)) return 'sticker'
  return isVideoNote(attachment) ? 'videoNote' : attachment.kind
}

/** What people see in a message. One whose file is unknown has nothing but its words. */
export const varietyOf = ({ attachment }: Pick<Message, 'attachment'>): MessageVariety =>
  attachment ? fileVariety(attachment) : 'text'

export const fileRules = (attachment: Attachment): FileRules => files[fileVariety(attachment)]

/** What stands in lists and in the bubble of an attachment without a caption. */
export const attachmentLabel = (attachment: Attachment): string => fileRules(attachment).label(attachment)

/** A message as one line: texts by their words, files by their kind. */
export const localizedMessageText = (kind: MessageVariety | undefined, text: string, t: Translate): string =>
  kind ? messages[kind].line(text, t) : text
