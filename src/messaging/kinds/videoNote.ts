// A video note is an ordinary video that carries a marker; these rules alone tell the two apart.
import { isRecord } from '../payloads/record.ts'
import type { Attachment, VideoNote } from '../types.ts'
import type { FileRules } from './rules.ts'

export const VIDEO_NOTE_MAX_DURATION_MS = 180_000
export const VIDEO_NOTE_MAX_BYTES = 32 * 1024 * 1024

export const videoNote: FileRules = {
  maxBytes: VIDEO_NOTE_MAX_BYTES,
  maxDurationMs: VIDEO_NOTE_MAX_DURATION_MS,
  // Repeats the two limits because this runs before the general checks, whose sentences don't name
  // them. A missing size or duration counts as 0.
  refusal: ({ size = 0, durationMs = 0 }) =>
    size > VIDEO_NOTE_MAX_BYTES || durationMs > VIDEO_NOTE_MAX_DURATION_MS
      ? 'Видеосообщение должно быть не длиннее 3 минут и не больше 32 МБ.'
      : undefined,
  label: () => 'Видеосообщение',
  line: (_, t) => t('videoNote.message'),
  isRecording: true,
  // Writes the marker anew instead of copying what the attachment holds.
  seals: () => ({ videoNote: { version: 1 } }),
}

/**
 * Answers with a fresh marker, so other fields of the value are dropped. The type counts in any
 * letter case and with parameters: "Video/webm;codecs=vp9" passes.
 */
export function parseVideoNote(value: unknown, mimeType: unknown): VideoNote | undefined {
  if (!isRecord(value) || value.version !== 1) return undefined
  return typeof mimeType === 'string' && /^video\//i.test(mimeType) ? { version: 1 } : undefined
}

export function isVideoNote(attachment: Attachment | undefined): boolean {
  return attachment?.kind === 'video' && !!parseVideoNote(attachment.videoNote, attachment.mimeType)
}
