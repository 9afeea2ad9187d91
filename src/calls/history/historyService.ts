// How the history of calls asks the service. An answer that can't be right is refused whole: half a history looks like
// a whole one.
import type { SupabaseClient } from '@supabase/supabase-js'

import { isMissingFunction } from '../../service/errors.ts'
import { watchFeed } from '../../service/feed.ts'
import { answer } from '../../service/requests.ts'
import type { AppState } from '../../service/surroundings.ts'
import { tables } from '../service/rows.ts'
import type { CallCursor, CallHistoryEntry, RecentCall } from './entries.ts'

const PAGE = 50
const READ_MS = 3000
const DELETE_MS = 10_000
const MOST_AT_ONCE = 100
/** Of calls, and of those who are in them. */
const OPEN = new Set<unknown>(['ringing', 'active', 'invited', 'joined'])

const functions = {
  ofChat: 'get_conversation_call_history',
  ofAllChats: 'get_recent_calls',
  hide: 'delete_conversation_call_history',
} as const

export type CallHistoryPage<Entry = CallHistoryEntry> = {
  /** The newest first. */
  items: readonly Entry[]
  hasMore: boolean
  /** What is older was cleared away with the chat's messages. */
  clearedAt?: string | null
  /** Changes when calls were hidden, on whichever computer. */
  deletionRevision?: string | null
}

type Reply = { items: unknown[]; pageSize: number; clearedAt?: unknown; deletionRevision?: unknown } | null

export type CallHistoryService = ReturnType<typeof createCallHistoryService>

export function createCallHistoryService({
  client,
  appState,
}: {
  client: SupabaseClient
  appState: AppState
}) {
  async function page(name: string, cursor: CallCursor | undefined, more: object = {}) {
    const values = {
      ...more,
      before_created_at: cursor?.createdAt ?? null,
      before_id: cursor?.id ?? null,
      page_size: PAGE,
    }
    const reply = await answer<Reply>(client.rpc(name, values), READ_MS)
    if (!Array.isArray(reply?.items) || reply.pageSize !== PAGE) throw new Error('Invalid call history')
    return { ...reply, hasMore: reply.items.length > PAGE, items: reply.items.slice(0, PAGE) }
  }

  return {
    async getMissedCallHistory(conversationId: string, cursor?: CallCursor): Promise<CallHistoryPage> {
      const reply = await page(functions.ofChat, cursor, { target_conversation_id: conversationId })
      const { clearedAt, deletionRevision = null, hasMore } = reply
      if (clearedAt !== null && !isTime(clearedAt)) throw new Error('Invalid call history cutoff')
      if (deletionRevision !== null && !isTime(deletionRevision))
        throw new Error('Invalid call history revision')
      return { items: reply.items.map(entryOf), hasMore, clearedAt, deletionRevision }
    },

    /** Null from a service that can only be asked chat by chat. */
    async getRecentCalls(cursor?: CallCursor): Promise<CallHistoryPage<RecentCall> | null> {
      try {
        const { items, hasMore } = await page(functions.ofAllChats, cursor)
        const calls = items.map((row) => ({
          ...entryOf(row),
          conversationId: (row as RecentCall).conversationId,
        }))
        return { items: calls, hasMore }
      } catch (error) {
        if (isMissingFunction(error)) return null
        throw error
      }
    },

    /** From one's own history, on all computers. Others keep theirs. */
    async deleteMissedCallHistory(conversationId: string, callIds: readonly string[]) {
      const ids = [...new Set(callIds)]
      if (!ids.length || ids.length > MOST_AT_ONCE || !ids.every(isCallId))
        throw new Error('Invalid call selection')
      await answer(
        client.rpc(functions.hide, { target_conversation_id: conversationId, target_call_ids: ids }),
        DELETE_MS,
      )
    },

    /** Tells whenever the history may have changed, and when it can be heard of again. The answer ends it. */
    observeCallHistory(conversationId: string, userId: string, changed: () => void) {
      /** Calls are remembered once they are over: what happens before is no news here. */
      const unlessOpen = ({ new: row }: { new: object }) => {
        if (!OPEN.has((row as { status?: unknown }).status)) changed()
      }
      const watched = { event: '*', schema: 'public' } as const
      return watchFeed({
        client,
        name: 'call-history',
        appState,
        subscribed: changed,
        bind: (channel) =>
          channel
            .on(
              'postgres_changes',
              { ...watched, table: tables.calls, filter: `conversation_id=eq.${conversationId}` },
              unlessOpen,
            )
            .on(
              'postgres_changes',
              { ...watched, table: tables.participants, filter: `user_id=eq.${userId}` },
              unlessOpen,
            )
            .on(
              'postgres_changes',
              { ...watched, event: 'UPDATE', table: 'conversations', filter: `id=eq.${conversationId}` },
              changed,
            ),
      })
    },
  }
}

const isTime = (value: unknown): value is string =>
  typeof value === 'string' && Number.isFinite(Date.parse(value))
const isCallId = (value: unknown): value is string =>
  typeof value === 'string' && /^[0-9a-f-]{36}$/.test(value)

const mediaKinds: readonly unknown[] = ['audio', 'video'] satisfies CallHistoryEntry['mediaKind'][]
const directions: readonly unknown[] = ['incoming', 'outgoing'] satisfies CallHistoryEntry['direction'][]
const outcomes: readonly unknown[] = [
  'missed',
  'completed',
  'cancelled',
  'declined',
  'failed',
  'unanswered',
] satisfies CallHistoryEntry['outcome'][]

function entryOf(row: unknown): CallHistoryEntry {
  const { id, createdAt, mediaKind, direction, outcome } = (row ?? {}) as CallHistoryEntry
  const isSound =
    isCallId(id) &&
    isTime(createdAt) &&
    mediaKinds.includes(mediaKind) &&
    directions.includes(direction) &&
    outcomes.includes(outcome)
  if (!isSound) throw new Error('Invalid call history row')
  return { id, createdAt, mediaKind, direction, outcome }
}
