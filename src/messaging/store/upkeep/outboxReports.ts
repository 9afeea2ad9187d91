// Shows how queued messages get on, and lets the outbox try again whenever that may help.
import { every } from '../../../lib/work/every.ts'
import { inBackground } from '../../../lib/work/matter.ts'
import type { AppState } from '../../../service/surroundings.ts'
import type { Outbox } from '../../outbox/index.ts'
import type { Message } from '../../types.ts'
import type { Chats } from '../chats.ts'
import { LIVE_MS, type Holds } from '../holds.ts'
import { isPending, mergeCopy, mergeMessageStatus } from '../windows/merge.ts'

const FLUSH_MS = 5000

export function followOutbox({
  chats,
  holds,
  outbox,
  appState,
  userId,
}: {
  chats: Chats
  holds: Holds
  outbox: Outbox
  appState: AppState
  userId: string
}): () => void {
  // Runs for each message the outbox reports. A copy already in the window is merged with the
  // report, an unknown message may be added at the end, and the expiry in the chat list is brought
  // into line.
  function show(queued: Message) {
    const { conversationId, id } = queued
    // A late report must not bring back a message that was deleted here in the meantime.
    if (queued.senderId !== userId || holds.deleted.has(id)) return
    // An edit is held without limit while it is on its way, and for LIVE_MS once it is through.
    if (queued.editedAt) holds.edits.add(id, isPending(queued) ? Infinity : LIVE_MS)
    if (chats.message(conversationId, id)) {
      chats.changeMessage(conversationId, id, (copy) => ({
        ...mergeCopy(queued, copy, holds),
        status: mergeMessageStatus(copy.status, queued.status),
        // Once its row came back from the service, that one is right about the times.
        createdAt: isPending(copy) ? queued.createdAt : copy.createdAt,
        expiresAt: isPending(copy) ? queued.expiresAt : copy.expiresAt,
      }))
    } else if (isPending(queued) || !chats.history(conversationId).hasLater) {
      // A window with later messages beyond it ends somewhere in the past, and a message already
      // sent would stand there next to the wrong neighbours. One still pending is shown even so.
      chats.setWindow(conversationId, [...chats.window(conversationId), queued])
    }
    const newest = chats.newest(conversationId)
    // With auto-delete its time has begun only now.
    if (newest?.id === id && newest.expiresAt)
      chats.changeConversation(conversationId, { lastMessageExpiresAt: newest.expiresAt })
  }

  const stopObserving = outbox.observeOutbox((messages) => messages.forEach(show))
  // Coming back to the app or to the network tries at once instead of waiting up to five seconds
  // for the next round.
  const stopWatching = appState.observe((change) => {
    if (change === 'active' || change === 'online') inBackground(outbox.flushOutbox(true))
  })
  const stopFlushing = every(FLUSH_MS, () => (appState.isActive() ? outbox.flushOutbox() : undefined))
  inBackground(outbox.flushOutbox(true))

  return () => {
    stopObserving()
    stopWatching()
    stopFlushing()
  }
}
