// The histories of all chats. They are kept between two visits, so that a chat shows its calls at once.
import { every } from '../../lib/work/every.ts'
import type { CallHistoryEntry } from './entries.ts'
import type { CallHistoryService } from './historyService.ts'
import { createCallHistoryReader, type CallHistoryReader } from './reader.ts'
import { createRecentCalls } from './recentCalls.ts'

const REFRESH_MS = 15_000
const MOST_KEPT = 60

export type CallHistories = ReturnType<typeof createCallHistories>

export function createCallHistories({
  service,
  observeRecovery,
  now,
}: {
  service: CallHistoryService
  /** The connection is back: what was missed meanwhile has to be asked for. */
  observeRecovery: (listener: () => void) => () => void
  now: () => number
}) {
  /** The one asked for longest ago comes first. */
  const readers = new Map<string, CallHistoryReader>()

  function readerOf(userId: string, conversationId: string): CallHistoryReader {
    const key = `${userId}:${conversationId}`
    const reader =
      readers.get(key) ??
      createCallHistoryReader({ load: (cursor) => service.getMissedCallHistory(conversationId, cursor), now })
    readers.delete(key)
    readers.set(key, reader)
    for (const [other, old] of readers) {
      if (readers.size <= MOST_KEPT) break
      if (old !== reader && !old.isInUse()) readers.delete(other)
    }
    return reader
  }

  return {
    readerOf,

    /** Keeps the calls of an open chat fresh; the answer ends it. */
    follow(
      userId: string,
      conversationId: string,
      retentionMinutes: () => number | null | undefined,
    ): () => void {
      const reader = readerOf(userId, conversationId)
      function update() {
        reader.prune(retentionMinutes())
        return reader.refresh()
      }
      reader.prune(retentionMinutes())
      const ends = [
        reader.start(),
        service.observeCallHistory(conversationId, userId, () => void update()),
        observeRecovery(() => void update()),
        every(REFRESH_MS, update),
      ]
      return () => ends.forEach((end) => end())
    },

    async remove(userId: string, conversationId: string, calls: readonly CallHistoryEntry['id'][]) {
      await service.deleteMissedCallHistory(conversationId, calls)
      readerOf(userId, conversationId).remove(calls)
    },

    /** The calls of all chats, for one person. */
    recentCalls: (conversationIds: () => readonly string[]) =>
      createRecentCalls({ service, conversationIds }),
    observeRecovery,
  }
}
