// Follows what changes at the service. Events only say what happened while the feed was up, so each time it
// comes back everything is looked at anew.
import type { RealtimeChannel, RealtimePostgresChangesPayload, SupabaseClient } from '@supabase/supabase-js'

import type { ConversationList } from '../../backend/conversationList.ts'
import { tables } from '../../backend/names.ts'
import type { MessageLoading } from '../../backend/messages.ts'
import type { MessageRow } from '../../backend/rows.ts'
import type { LocalCache } from '../../cache/index.ts'
import type { AppState } from '../../../service/surroundings.ts'
import type { Notices } from '../../environment.ts'
import { createDeviceKeyRepairGate, type ConversationKeys } from '../../keys/index.ts'
import type { Outbox } from '../../outbox/index.ts'
import { removeAlbumMembers } from '../../payloads/index.ts'
import type { Chats } from '../chats.ts'
import { DELETED_MS, type Holds } from '../holds.ts'
import type { Incoming } from '../incoming.ts'
import { inBackground, type Matter } from '../../../lib/work/matter.ts'
import type { CurrentWindows } from '../windows/current.ts'
import { isPending } from '../windows/merge.ts'
import type { MessageStates } from '../windows/states.ts'
import { watchFeed } from '../../../service/feed.ts'
import type { ListRefresh } from './refresh.ts'

type Row = Record<string, unknown>
type Change = RealtimePostgresChangesPayload<Row>

/** After a return to the window its events come in a burst. */
const HOLD_MS = 1200
/** Signs that go together are read together. */
const GONE_MS = 200

export function followMessages({
  client,
  userId,
  chats,
  holds,
  matter,
  messages,
  incoming,
  current,
  states,
  list,
  keys,
  outbox,
  conversations,
  cache,
  appState,
  notices,
  keysMissing,
  recovered,
}: {
  client: SupabaseClient
  userId: string
  chats: Chats
  holds: Holds
  matter: Matter
  messages: MessageLoading
  incoming: Incoming
  current: CurrentWindows
  states: MessageStates
  list: ListRefresh
  keys: ConversationKeys
  outbox: Outbox
  conversations: ConversationList
  cache: () => LocalCache | null
  appState: AppState
  notices: Notices
  /** Somebody's device may lack keys. */
  keysMissing: () => void
  /** The feed is up again, or the person is back. */
  recovered: () => void
}): () => void {
  const text = (value: unknown) => (typeof value === 'string' ? value : undefined)

  async function messageChanged({ eventType, new: row }: Change) {
    if (eventType === 'DELETE') return
    const conversationId = text(row.conversation_id)
    if (!conversationId) return list.scheduleConversationListRefresh()
    if (row.deleted_at) return messageDeleted(text(row.id))
    const message = await matter.still(
      messages.decryptEncryptedRealtimeMessage(row as Partial<MessageRow>).catch(() => null),
    )
    if (!message) return current.refreshConversationMessages(conversationId)
    if (eventType === 'INSERT') incoming.messageArrived(message)
    else incoming.messageChanged(message)
  }

  function messageDeleted(id: string | undefined) {
    if (!id) return
    const isKnown = holds.deleted.has(id) // this page asked for it
    holds.deleted.add(id, DELETED_MS)
    const conversationId = chats.holding(id)
    const attachment = conversationId && chats.message(conversationId, id)?.attachment
    inBackground(cache()?.removeMessage(id, attachment || undefined) ?? Promise.resolve())
    if (conversationId) {
      chats.setWindow(conversationId, removeAlbumMembers(chats.window(conversationId), new Set([id])))
      chats.showNewest(conversationId)
    }
    // The chat's row may have shown it, or counts it as unread.
    const isShown = conversationId ? chats.conversation(conversationId)?.unreadCount : !isKnown
    if (isShown) list.scheduleConversationListRefresh()
  }

  function conversationChanged({ eventType, new: row }: Change) {
    if (eventType !== 'UPDATE' || !conversations.hasOnlyMoved(row)) list.scheduleConversationListRefresh()
  }

  async function keyArrived(change: Change) {
    list.scheduleConversationListRefresh()
    const row: Row = change.eventType === 'DELETE' ? change.old : change.new
    const conversationId = text(row.conversation_id)
    if (!conversationId) return
    const isOther =
      keys.knownConversationKey(conversationId) &&
      (await keys.adoptConversationKeyCopy(conversationId, userId))
    if (isOther) current.distrust([conversationId]) // what didn't open may open now, however far up it stands
    if (chats.window(conversationId).some(isPending)) inBackground(outbox.flushOutbox(true)) // it waited for this
    if (conversationId in chats.get().messages) await current.refreshConversationMessages(conversationId)
  }

  function reactionChanged({ eventType, new: row }: Change) {
    if (eventType === 'DELETE') return reactionGone()
    const [messageId, personId] = [text(row.message_id), text(row.user_id)]
    if (messageId && personId) states.applyReactionChange(messageId, personId, text(row.emoji))
  }

  let reading: ReturnType<typeof setTimeout> | undefined
  /** Nobody says whose or where, since strangers hear it too: the open chat looks now, others when they are opened. */
  function reactionGone() {
    reading ??= setTimeout(() => {
      reading = undefined
      if (!matter.current) return
      const open = notices.activeConversation()
      current.distrust(Object.keys(chats.get().messages).filter((id) => id !== open))
      if (open) inBackground(states.reloadMessageReactions(open, chats.window(open)))
    }, GONE_MS)
  }

  function receiptChanged({ eventType, new: row }: Change) {
    const messageId = eventType === 'DELETE' ? undefined : text(row.message_id)
    if (messageId) states.applyReceipt(messageId, 'read_at' in row && row.read_at ? 'read' : 'delivered')
  }

  const concernsKeys = createDeviceKeyRepairGate()
  function deviceChanged(change: Change) {
    if (concernsKeys(change)) keysMissing()
  }

  function keyRequested({ eventType }: Change) {
    if (eventType !== 'DELETE') keysMissing()
  }

  const handlers: [table: string, handle: (change: Change) => unknown][] = [
    [
      tables.messages,
      (change) =>
        change.eventType === 'DELETE' ? messageDeleted(text(change.old.id)) : messageChanged(change),
    ],
    [tables.conversations, conversationChanged],
    [tables.profiles, list.scheduleConversationListRefresh],
    [tables.members, list.scheduleConversationListRefresh],
    // a new room becomes one only after its members are in it
    [tables.aiRooms, list.scheduleConversationListRefresh],
    [tables.keyCopies, keyArrived],
    [tables.receipts, receiptChanged],
    [tables.reactions, reactionChanged],
    [tables.devices, deviceChanged],
    [tables.keyRequests, keyRequested],
  ]

  const stopFeed = watchFeed({
    client,
    name: `sync-${userId}`,
    appState,
    bind: (channel: RealtimeChannel) =>
      handlers.reduce(
        (bound, [table, handle]) =>
          bound.on('postgres_changes', { event: '*', schema: 'public', table }, (change) => {
            if (matter.current) inBackground(Promise.resolve(change).then(handle))
          }),
        channel,
      ),
    subscribed() {
      if (!matter.current) return
      current.distrust()
      list.scheduleConversationListRefresh()
      const open = notices.activeConversation()
      if (open && open in chats.get().messages) inBackground(current.refreshConversationMessages(open))
      recovered()
    },
  })

  const stopWatching = appState.observe((change) => {
    if (change !== 'active') return
    list.hold(HOLD_MS)
    list.scheduleConversationListRefresh()
    recovered()
  })

  return () => {
    clearTimeout(reading)
    stopWatching()
    stopFeed()
  }
}
