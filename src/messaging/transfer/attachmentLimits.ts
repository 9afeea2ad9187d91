/*
 * Holds the size and duration limits for each kind of attachment and checks an attachment against
 * them, throwing at the first rule it breaks. Video notes and documents have rules of their own,
 * which come before the general limits.
 */
import {
  isVideoNote,
  validFileName,
  VIDEO_NOTE_MAX_BYTES,
  VIDEO_NOTE_MAX_DURATION_MS,
} from '../payloads/index.ts'
import type { Attachment, AttachmentKind } from '../types.ts'
import { FILE_MAX_BYTES, validFileSize } from './largeFiles/fileChunks.ts'

const MIB = 1024 ** 2
const MINUTE = 60_000

export const MEDIA_LIMITS: Record<AttachmentKind, { maxBytes: number; maxDurationMs?: number }> = {
  image: { maxBytes: 100 * MIB },
  video: { maxBytes: 80 * MIB, maxDurationMs: 5 * MINUTE },
  audio: { maxBytes: 15 * MIB, maxDurationMs: 10 * MINUTE },
  document: { maxBytes: FILE_MAX_BYTES },
}

/** Throws a sentence for people when this can't be sent. */
export function validateAttachment(attachment: Attachment) {
  const { kind, fileName, size, durationMs } = attachment
  const { maxBytes, maxDurationMs = Infinity } = MEDIA_LIMITS[kind]
  // A missing size or duration counts as 0 and so passes the limits; the document check below gets
  // the size as it came. A value equal to its limit passes too.
  const [bytes, duration] = [size ?? 0, durationMs ?? 0]
  if (isVideoNote(attachment) && (bytes > VIDEO_NOTE_MAX_BYTES || duration > VIDEO_NOTE_MAX_DURATION_MS))
    throw new Error('Видеосообщение должно быть не длиннее 3 минут и не больше 32 МБ.')
  if (kind === 'document' && !(validFileName(fileName) && validFileSize(size)))
    throw new Error('Не удалось подготовить файл. Выберите его ещё раз.')
  if (bytes > maxBytes) throw new Error('Не удалось подготовить файл. Выберите другой файл.')
  if (duration > maxDurationMs) throw new Error('Не удалось подготовить запись. Выберите другую запись.')
}
