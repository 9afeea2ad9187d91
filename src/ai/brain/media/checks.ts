/*
 * Turns untyped data from the service into film records, or into undefined when something needed
 * is absent. The check of a recovered entry first checks its film, then adds the model and whether
 * the film is still pending.
 */
import type { AgentModelRef, GeneratedVideo } from '../../../../supabase/functions/_brain/rules/wire.ts'

type Loose = Record<string, unknown>
const isRecord = (value: unknown): value is Loose => !!value && typeof value === 'object'
const cut = (value: unknown, most: number) => (typeof value === 'string' ? value.trim().slice(0, most) : '')

/** A film as the service describes it, without what else it says. */
export function checkGeneratedVideo(value: unknown): GeneratedVideo | undefined {
  if (!isRecord(value)) return undefined
  const { jobId, label, mimeType, hasAudio, soundtrackMimeType, width, height, durationMs, caption } = value
  // Number.isFinite converts nothing: the string '640' fails as NaN does, which is what makes the
  // casts to number below hold.
  const isWhole = [width, height, durationMs].every(Number.isFinite)
  if (
    typeof jobId !== 'string' ||
    !jobId ||
    mimeType !== 'video/mp4' ||
    !isWhole ||
    typeof caption !== 'string'
  )
    return undefined
  return {
    jobId,
    ...(typeof label === 'string' && { label }),
    mimeType,
    ...(typeof hasAudio === 'boolean' && { hasAudio }),
    ...(soundtrackMimeType === 'audio/mpeg' && { soundtrackMimeType }),
    width: width as number,
    height: height as number,
    durationMs: durationMs as number,
    caption,
  }
}

export type RecoveredVideo = { video: GeneratedVideo; model: AgentModelRef; pending: boolean }

export function checkRecoveredVideo(entry: unknown): RecoveredVideo | undefined {
  const video = isRecord(entry) ? checkGeneratedVideo(entry['video']) : undefined
  if (!video || !isRecord(entry) || !['video', 'video_pending'].includes(entry['kind'] as string))
    return undefined
  // Blank or non-string names fall back in turn: provider ' acme ' without a model gives acme for
  // both, and neither of them gives ruvo for both.
  const provider = cut(entry['provider'], 80) || 'ruvo'
  const id = cut(entry['model'], 160) || provider
  return { video, model: { kind: 'video', provider, id }, pending: entry['kind'] === 'video_pending' }
}
