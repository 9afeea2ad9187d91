// A video note is an ordinary video that carries a marker; these rules alone tell the two apart.
import type { Attachment, VideoNote } from '../types.ts'
import { isRecord } from './record.ts'

export const VIDEO_NOTE_MAX_DURATION_MS = 180_000
export const VIDEO_NOTE_MAX_BYTES = 32 * 1024 * 1024

export function parseVideoNote(value: unknown, mimeType: unknown): VideoNote | undefined {
  if (!isRecord(value) || value.version !== 1) return undefined
  return typeof mimeType === 'string' && /^video\//i.test(mimeType) ? { version: 1 } : undefined
}

export function isVideoNote(attachment: Attachment | undefined): boolean {
  return attachment?.kind === 'video' && !!parseVideoNote(attachment.videoNote, attachment.mimeType)
}
