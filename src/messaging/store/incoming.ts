// Takes in single messages: from the feed, or fetched because something pointed to them.
import type { MessageLoading } from '../backend/messages.ts'
import type { LocalCache } from '../cache/index.ts'
import type { Notices } from '../environment.ts'
import type { Message } from '../types.ts'
import { previewOf, type Chats } from './chats.ts'
import { LIVE_MS, type Holds } from './holds.ts'
import { inBackground } from '../../lib/work/matter.ts'
import { createSharing } from '../../lib/work/runs.ts'
import type { ListRefresh } from './list/refresh.ts'
import type { CurrentWindows } from './windows/current.ts'
import { mergeCopy } from './windows/merge.ts'

const DEADLINE_MS = 4000
/** A notice may outrun the message that it announces. */
const PAUSES_MS = [0, 180, 550]

export type Incoming = ReturnType<typeof createIncoming>

export function createIncoming({
  chats,
  holds,
  messages,
  current,
  list,
  notices,
  cache,
  userId,
  now,
}: {
  chats: Chats
  holds: Holds
  messages: MessageLoading
  current: CurrentWindows
  list: ListRefresh
  notices: Notices
  cache: () => LocalCache | null
  userId: string
  now: () => number
}) {
  const reconciling = createSharing<void>()

  function upsertMessengerMessage(message: Message, countsAsNew: boolean) {
    const { id, conversationId } = message
    if (holds.deleted.has(id)) return
    const window = chats.window(conversationId)
    const copy = window.find((other) => other.id === id)
    const isNew = countsAsNew && !copy && !holds.live.has(id)
    holds.live.add(id, LIVE_MS)

    if (copy) {
      chats.changeMessage(conversationId, id, () => mergeCopy(message, copy, holds))
    } else if ((isNew || chats.sent(conversationId).length) && chats.hasPlaceFor(message)) {
      chats.setWindow(conversationId, [...window, message])
    } else {
      // Outside the window it would hide everything that lies between.
      inBackground(cache()?.persist([], { [conversationId]: [message] }) ?? Promise.resolve())
    }
    showInList(message, isNew)
  }

  function showInList(message: Message, isArrival: boolean) {
    const row = chats.conversation(message.conversationId)
    const isUnread = isArrival && message.senderId !== userId
    if (isUnread) holds.touchUnread(message.conversationId) // also in a chat that is just being listed
    if (!row) return
    const isEndInMemory = row.id in chats.get().messages && !chats.history(row.id).hasLater
    const last = isEndInMemory ? chats.newest(row.id) : undefined
    // An own message stood in the list with the time of this computer, which may be ahead. Without a window only
    // the time tells, since a photo takes longer to open than the text behind it.
    const isNewest = last ? isArrival || last.id === message.id : message.createdAt >= row.updatedAt
    if (!isUnread && !isNewest) return
    chats.changeConversation(row.id, {
      ...(isNewest ? previewOf(last ?? message) : {}),
      unreadCount: row.unreadCount + (isUnread ? 1 : 0),
    })
  }

  function announce(message: Message) {
    const row = chats.conversation(message.conversationId)
    const sender = row?.members.find(({ id }) => id === message.senderId)
    const mutedUntil = row?.notificationSoundMutedUntil
    const notice = {
      conversationId: message.conversationId,
      messageId: message.id,
      createdAt: message.createdAt,
      senderName: sender?.displayName ?? row?.title ?? 'Talvek',
      preview: message.plaintext,
      soundMuted:
        !!row?.notificationSoundMutedIndefinitely || (!!mutedUntil && Date.parse(mutedUntil) > now()),
    }
    inBackground(notices.messageArrived(notice))
  }

  async function reconcile(conversationId: string, messageId?: string) {
    const matter = chats.matterOf(conversationId)
    if (!chats.conversation(conversationId)) inBackground(list.refreshAfterChange())
    for (const pause of PAUSES_MS) {
      if (pause) await matter.still(new Promise((resolve) => setTimeout(resolve, pause)))
      if (messageId && chats.message(conversationId, messageId)) return
      const load = messageId
        ? messages.loadEncryptedMessageById(conversationId, messageId, DEADLINE_MS)
        : messages
            .loadEncryptedMessages(conversationId, { limit: 1, deadlineMs: DEADLINE_MS })
            .then((page) => page[0] ?? null)
      const found = await matter.still(load.catch(() => null))
      if (found) return upsertMessengerMessage(found, true)
    }
    await current.refreshConversationMessages(conversationId)
  }

  return {
    upsertMessengerMessage,

    /** A new row of the feed, with the notice that it deserves. */
    messageArrived(message: Message) {
      const isNews =
        message.senderId !== userId &&
        !message.agentActivity &&
        !chats.message(message.conversationId, message.id) &&
        !holds.live.has(message.id) &&
        !holds.deleted.has(message.id)
      upsertMessengerMessage(message, true)
      current.heard(message)
      if (isNews) announce(message)
    },

    /** An edit: it brings nothing new, and nobody needs a notice of it. */
    messageChanged(message: Message) {
      upsertMessengerMessage(message, false)
      holds.edited.set(message.id, message)
      if (!holds.edits.isEndless(message.id)) holds.edits.add(message.id, LIVE_MS)
    },

    async reconcileIncomingMessage(conversationId: string, messageId?: string) {
      if (!conversationId || (messageId && chats.message(conversationId, messageId))) return
      const work = () => reconcile(conversationId, messageId).catch(() => {})
      await reconciling(`${conversationId}:${messageId ?? 'latest'}`, work)
    },
  }
}
