// What is sealed for an attachment. Of a peer's payload only known fields are taken over, each one checked: one
// bad record must not break the chat of everybody who receives it.
import { fileRules, parseStickerMetadata, parseVideoNote, type OwnFields } from '../kinds/index.ts'
import type { Attachment, AttachmentSoundtrack, ForwardedFrom, MessageAgent } from '../types.ts'
import { isAgent, normalizeMessageAgent } from './agent.ts'
import { parseAlbum } from './albums.ts'
import { FILE_MAX_BYTES, readableFileName, validFileChunks, validFileName } from './file.ts'
import { isRecord } from './record.ts'
import { cleanSenderName } from './text.ts'

/**
 * A day, 86,400,000 milliseconds: a longer duration is read as unknown, and the attachment stays.
 */
const LONGEST_MS = 24 * 60 * 60_000

/**
 * Required makes each key of OwnFields mandatory while its value may still be undefined. The
 * object that parseAttachment returns therefore does not compile if it leaves one of them out.
 */
export type AttachmentPayload = Pick<
  Attachment,
  'caption' | 'mimeType' | 'durationMs' | 'width' | 'height' | 'size' | 'hasAudio' | 'soundtrack'
> & { label: string; forwardedFrom?: ForwardedFrom; agent?: MessageAgent } & {
  // named one by one, so that each is checked below
  [Name in keyof Required<OwnFields>]: OwnFields[Name]
}

export function writeAttachment(
  attachment: Attachment,
  forwardedFrom?: ForwardedFrom,
  agent?: MessageAgent,
): string {
  // A caption of blanks becomes undefined, so the label below falls back to the one that the
  // file's kind supplies.
  const caption = attachment.caption?.trim() || undefined
  const { label, seals } = fileRules(attachment)
  // Without a soundtrack all five are undefined. It is written only when path, nonce and aad are
  // all there; a partly sealed one is left out as a whole.
  const { encryptedPath, encryptedNonce, encryptedAad, mimeType, size } = attachment.soundtrack ?? {}
  // An empty name means that no origin is written, even if a senderId is known.
  const senderName = cleanSenderName(forwardedFrom?.senderName ?? '')
  return JSON.stringify({
    type: 'attachment',
    label: caption ?? label(attachment),
    caption,
    mimeType: attachment.mimeType,
    durationMs: attachment.durationMs,
    width: attachment.width,
    height: attachment.height,
    size: attachment.size,
    hasAudio: attachment.hasAudio,
    ...seals?.(attachment),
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
  // From here to the last check, a failure refuses the whole record, and parsePayload shows it as
  // text. Later failures cost only their own field: a caption that is no string becomes undefined,
  // and a bad album is dropped while the photo stays.
  if (type !== 'attachment' || typeof label !== 'string' || typeof mimeType !== 'string') return null
  if (agent !== undefined && !isAgent(agent)) return null
  if (fileName !== undefined && !validFileName(fileName)) return null
  if (fileChunks !== undefined && !validFileChunks(fileChunks)) return null
  if (!isMeasure(durationMs) || !isMeasure(width) || !isMeasure(height) || !isMeasure(size)) return null
  return {
    label,
    caption: typeof caption === 'string' ? caption : undefined,
    mimeType,
    durationMs: possible(durationMs, LONGEST_MS),
    width,
    height,
    size: possible(size, FILE_MAX_BYTES),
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
  // Zero passes, and possible() later turns it into undefined for duration and size, whereas width
  // and height keep it. The finite check matters even after JSON.parse, which reads 1e999 as
  // Infinity. A null is no measure and refuses the record.
  return value === undefined || (typeof value === 'number' && Number.isFinite(value) && value >= 0)
}

/** Nothing and the endless are made up: such a file tells by itself how long or large it is. */
const possible = (value: number | undefined, most: number) => (value && value <= most ? value : undefined)

function parseSoundtrack(value: unknown): AttachmentSoundtrack | undefined {
  if (!isRecord(value)) return undefined
  const { encryptedPath, encryptedNonce, encryptedAad, mimeType, size } = value
  // The three sealed fields are needed together, and the type must match exactly. A bad size alone
  // is only forgotten, because the soundtrack can be named without it.
  if (typeof encryptedPath !== 'string' || typeof encryptedNonce !== 'string') return undefined
  if (typeof encryptedAad !== 'string' || mimeType !== 'audio/mpeg') return undefined
  return { encryptedPath, encryptedNonce, encryptedAad, mimeType, size: isMeasure(size) ? size : undefined }
}

function parseOrigin(value: unknown): ForwardedFrom | undefined {
  if (!isRecord(value)) return undefined
  const { senderId, senderName } = value
  // A blank or missing name drops the origin, whatever senderId says; a bad senderId costs only
  // itself.
  const name = typeof senderName === 'string' ? senderName.trim() : ''
  return name
    ? { senderId: typeof senderId === 'string' ? senderId : undefined, senderName: name }
    : undefined
}
