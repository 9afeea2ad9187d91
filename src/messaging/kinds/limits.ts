/*
 * Checks an attachment against the rules of what it is shown as, and offers the carriers' limits
 * as a table.
 */
import type { Attachment, AttachmentKind } from '../types.ts'
import { carriers, fileRules } from './index.ts'

export const MEDIA_LIMITS: Record<AttachmentKind, { maxBytes: number; maxDurationMs?: number }> = carriers

/** Throws a sentence for people when this can't be sent. */
export function validateAttachment(attachment: Attachment) {
  const { maxBytes, maxDurationMs = Infinity, refusal } = fileRules(attachment)
  const { size = 0, durationMs = 0 } = attachment
  // The kind's own reason comes first: a video note of 33 MiB gets the sentence that names its
  // limits.
  const reason = refusal?.(attachment)
  if (reason) throw new Error(reason)
  if (size > maxBytes) throw new Error('Не удалось подготовить файл. Выберите другой файл.')
  if (durationMs > maxDurationMs) throw new Error('Не удалось подготовить запись. Выберите другую запись.')
}
