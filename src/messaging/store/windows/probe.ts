// Asks every few seconds whether the newest message on screen is still the newest: a feed that died silently
// would otherwise go unnoticed.
import { inBackground } from '../../../lib/work/matter.ts'
import { createSharing } from '../../../lib/work/runs.ts'
import type { MessageLoading } from '../../backend/messages.ts'
import type { Chats } from '../chats.ts'
import type { CurrentWindows } from './current.ts'
import type { Doubts } from './doubts.ts'

export function createProbe({
  chats,
  messages,
  doubts,
  current,
  reconcileIncomingMessage,
}: {
  chats: Chats
  messages: MessageLoading
  doubts: Doubts
  current: CurrentWindows
  reconcileIncomingMessage: (conversationId: string, messageId: string) => Promise<void>
}) {
  const running = createSharing<void>()

  async function probe(conversationId: string) {
    // Without a key there is nothing to compare with.
    if (!chats.history(conversationId).ready) return current.refreshConversationMessages(conversationId)
    const head = await chats
      .matterOf(conversationId)
      .still(messages.loadConversationMessageHead(conversationId))
    inBackground(doubts.settle(conversationId)) // the line is there
    const last = chats.sent(conversationId).at(-1)
    if (!head) {
      if (last) await current.refreshConversationMessages(conversationId)
      return
    }
    const copy = chats.message(conversationId, head.id)
    if (!copy) {
      // Someone reads further up in the history: the newest message isn't expected there.
      if (chats.history(conversationId).hasLater) return
      current.distrust([conversationId])
      await reconcileIncomingMessage(conversationId, head.id)
      return current.refreshConversationMessages(conversationId)
    }
    const isEdited = !!head.edited_at && Date.parse(head.edited_at) !== Date.parse(copy.editedAt ?? '')
    const hasDeleted = !!last && last.id !== head.id && last.createdAt > head.created_at
    if (isEdited || hasDeleted) await current.refreshConversationMessages(conversationId)
  }

  return (conversationId: string) => running(conversationId, () => probe(conversationId))
}
