// What is sealed for an attachment. Of a peer's payload only known fields are taken over, each one checked: one
// bad record must not break the chat of everybody who receives it.
import type { Attachment, AttachmentSoundtrack, ForwardedFrom, MessageAgent } from '../types.ts'
import { isAgent, normalizeMessageAgent } from './agent.ts'
import { parseAlbum } from './albums.ts'
import { readableFileName, validFileChunks, validFileName } from './file.ts'
import { isRecord } from './record.ts'
import { isStickerAttachment, parseStickerMetadata, stickerMessageLabel } from './sticker.ts'
import { cleanSenderName } from './text.ts'
import { isVideoNote, parseVideoNote } from './videoNote.ts'

export type AttachmentPayload = Pick<
  Attachment,
  | 'caption'
  | 'mimeType'
  | 'durationMs'
  | 'width'
  | 'height'
  | 'size'
  | 'hasAudio'
  | 'album'
  | 'sticker'
  | 'videoNote'
  | 'fileName'
  | 'fileChunks'
  | 'soundtrack'
> & { label: string; forwardedFrom?: ForwardedFrom; agent?: MessageAgent }

/** What stands in lists and in the bubble of an attachment without a caption. */
export function attachmentLabel(attachment: Attachment): string {
  if (isStickerAttachment(attachment)) return stickerMessageLabel(attachment)
  if (isVideoNote(attachment)) return 'Видеосообщение'
  if (attachment.kind === 'audio') return 'Голосовое сообщение'
  if (attachment.kind === 'video') return 'Видео'
  return attachment.kind === 'document' ? 'Документ' : 'Фото'
}

export function writeAttachment(
  attachment: Attachment,
  forwardedFrom?: ForwardedFrom,
  agent?: MessageAgent,
): string {
  const caption = attachment.caption?.trim() || undefined
  const isDocument = attachment.kind === 'document'
  const { encryptedPath, encryptedNonce, encryptedAad, mimeType, size } = attachment.soundtrack ?? {}
  const senderName = cleanSenderName(forwardedFrom?.senderName ?? '')
  return JSON.stringify({
    type: 'attachment',
    label: caption ?? attachmentLabel(attachment),
    caption,
    mimeType: attachment.mimeType,
    durationMs: attachment.durationMs,
    width: attachment.width,
    height: attachment.height,
    size: attachment.size,
    hasAudio: attachment.hasAudio,
    album: attachment.album,
    sticker: isStickerAttachment(attachment)
      ? parseStickerMetadata(attachment.sticker, attachment.mimeType)
      : undefined,
    videoNote: isVideoNote(attachment) ? { version: 1 } : undefined,
    fileName: isDocument ? attachment.fileName : undefined,
    fileChunks: isDocument ? attachment.fileChunks : undefined,
    soundtrack:
      encryptedPath && encryptedNonce && encryptedAad
        ? { encryptedPath, encryptedNonce, encryptedAad, mimeType, size }
        : undefined,
    forwardedFrom: senderName ? { senderId: forwardedFrom?.senderId, senderName } : undefined,
    agent,
  })
}

export function parseAttachment(value: unknown): AttachmentPayload | null {
  if (!isRecord(value)) return null
  const { type, label, caption, mimeType, hasAudio, fileChunks, agent } = value
  const fileName = readableFileName(value.fileName)
  const { durationMs, width, height, size } = value
  if (type !== 'attachment' || typeof label !== 'string' || typeof mimeType !== 'string') return null
  if (agent !== undefined && !isAgent(agent)) return null
  if (fileName !== undefined && !validFileName(fileName)) return null
  if (fileChunks !== undefined && !validFileChunks(fileChunks)) return null
  if (!isMeasure(durationMs) || !isMeasure(width) || !isMeasure(height) || !isMeasure(size)) return null
  return {
    label,
    caption: typeof caption === 'string' ? caption : undefined,
    mimeType,
    durationMs,
    width,
    height,
    size,
    hasAudio: typeof hasAudio === 'boolean' ? hasAudio : undefined,
    album: parseAlbum(value.album),
    sticker: parseStickerMetadata(value.sticker, mimeType),
    videoNote: parseVideoNote(value.videoNote, mimeType),
    fileName,
    fileChunks: fileChunks && { version: fileChunks.version, chunkSize: fileChunks.chunkSize },
    soundtrack: parseSoundtrack(value.soundtrack),
    forwardedFrom: parseOrigin(value.forwardedFrom),
    agent: agent && normalizeMessageAgent(agent),
  }
}

function isMeasure(value: unknown): value is number | undefined {
  return value === undefined || (typeof value === 'number' && Number.isFinite(value) && value >= 0)
}

function parseSoundtrack(value: unknown): AttachmentSoundtrack | undefined {
  if (!isRecord(value)) return undefined
  const { encryptedPath, encryptedNonce, encryptedAad, mimeType, size } = value
  if (typeof encryptedPath !== 'string' || typeof encryptedNonce !== 'string') return undefined
  if (typeof encryptedAad !== 'string' || mimeType !== 'audio/mpeg') return undefined
  return { encryptedPath, encryptedNonce, encryptedAad, mimeType, size: isMeasure(size) ? size : undefined }
}

function parseOrigin(value: unknown): ForwardedFrom | undefined {
  if (!isRecord(value)) return undefined
  const { senderId, senderName } = value
  const name = typeof senderName === 'string' ? senderName.trim() : ''
  return name
    ? { senderId: typeof senderId === 'string' ? senderId : undefined, senderName: name }
    : undefined
}
