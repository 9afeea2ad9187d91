import { fileRules } from '../kinds/index.ts'
import type { Message } from '../types.ts'
import type { OutboxEntry } from './types.ts'

/** Each lane works through its entries one by one: a long upload holds back neither texts nor voices. */
export const LANES = ['text', 'recording', 'media'] as const
export type Lane = (typeof LANES)[number]

const RECORDING_BYTES = 32 * 1024 ** 2

export function laneOf({ items }: OutboxEntry): Lane {
  const files = items.flatMap(({ message }) => message.attachment ?? [])
  if (!files.length) return 'text'
  const [file] = files
  const isRecording = items.length === 1 && fileRules(file).isRecording
  return isRecording && file.size && file.size <= RECORDING_BYTES ? 'recording' : 'media'
}

export const messageIdsOf = ({ items }: OutboxEntry) => items.map(({ message }) => message.id)

export const isForwarded = ({ items }: OutboxEntry) => items.some(({ message }) => message.forwardedFrom)

/** What was passed on arrives in the order in which it was written, whatever lanes it takes. */
export const goesBehind = (entry: OutboxEntry, other: OutboxEntry) =>
  other.room === entry.room && other.order < entry.order && isForwarded(entry) && isForwarded(other)

/** The plain files that the cache keeps for an entry. */
export const stagedFilesOf = (messages: readonly Message[]) =>
  messages.flatMap(({ id, attachment }) => (attachment ? { id, mime: attachment.mimeType } : []))

const LONGEST_MS = 60_000

export function afterFailure(entry: OutboxEntry, now: number): OutboxEntry {
  const attempts = entry.attempts + 1
  return { ...entry, attempts, nextAttempt: now + Math.min(LONGEST_MS, 2_000 * 2 ** Math.min(attempts, 5)) }
}

/** An attempt that seems to be further off was planned by a clock that has been set back since. */
export const isDue = ({ nextAttempt }: OutboxEntry, now: number) =>
  nextAttempt <= now || nextAttempt > now + LONGEST_MS
