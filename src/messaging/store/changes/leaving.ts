// Clears a chat, deletes it, or leaves a group. The screen follows at once and is put right when the service
// refuses.
import { inBackground } from '../../../lib/work/matter.ts'
import type { ConversationWrites } from '../../backend/conversations.ts'
import type { MessageWrites } from '../../backend/messageWrites.ts'
import type { Outbox } from '../../outbox/index.ts'
import { previewOf, sortConversations, type Chats } from '../chats.ts'
import { LEFT_MS, type Holds } from '../holds.ts'
import type { Purge } from '../purge.ts'
import type { CurrentWindows } from '../windows/current.ts'
import { isPending } from '../windows/merge.ts'
import { sealedPaths, type Deletes } from './deletes.ts'

export function createLeaving({
  chats,
  holds,
  current,
  outbox,
  writes,
  messageWrites,
  deletes,
  purge,
  userId,
}: {
  chats: Chats
  holds: Holds
  current: CurrentWindows
  outbox: Outbox
  /** Loaded while the screen has long followed. */
  writes: () => Promise<ConversationWrites>
  messageWrites: MessageWrites
  deletes: Deletes
  purge: Purge
  userId: string
}) {
  function known(conversationId: string, refusal: string) {
    const row = chats.conversation(conversationId)
    if (!row) throw new Error(refusal)
    return row
  }

  /** Takes a chat out of the list while `serverStep` runs, and for good when it succeeds. */
  async function remove(conversationId: string, serverStep: () => Promise<void>) {
    // Row, window and history are kept before anything is taken away, since a refusal has to put
    // back all three.
    const row = chats.conversation(conversationId)
    const window = chats.window(conversationId)
    const history = chats.history(conversationId)
    chats.overtake(conversationId)
    // Held without end while the service hasn't answered, so that a list loaded in between can't
    // show the chat again. Success shortens this to LEFT_MS, failure releases it.
    holds.left.add(conversationId, Infinity)
    const matter = chats.matterOf(conversationId)
    chats.setList(chats.get().conversations.filter(({ id }) => id !== conversationId))
    chats.dropWindows([conversationId])
    current.forget(conversationId)
    try {
      // The server step runs through the outbox, which also drops what was queued for this chat.
      // An error from either leads to the same restoring.
      await outbox.cancelQueuedRoom(conversationId, serverStep)
    } catch (error) {
      holds.left.release(conversationId)
      if (matter.current && row) {
        // Row and window are checked separately, because either may have come back during the
        // wait. What is already there is newer than the copy and isn't overwritten.
        if (!chats.conversation(conversationId)) {
          chats.setList(sortConversations([...chats.get().conversations, row]))
        }
        if (!(conversationId in chats.get().messages)) {
          chats.setWindow(conversationId, window)
          chats.setHistory(conversationId, history)
        }
      }
      throw error
    }
    holds.left.add(conversationId, LEFT_MS)
    // Outside the try, so a failing purge rejects the call but doesn't return a chat that the
    // service has already let go.
    await purge((cache) => cache.removeRoom(conversationId, true))
  }

  return {
    async clearHistory(conversationId: string) {
      const row = known(conversationId, 'Чат не найден')
      // Direct chats pass, and so does a group whose canManageMembers is undefined; only an
      // explicit false refuses.
      if (row.type === 'group' && row.canManageMembers === false) {
        throw new Error('Только владелец или администратор может удалить историю группы')
      }
      chats.overtake(conversationId) // pages under way would bring the history back
      const matter = chats.matterOf(conversationId)
      const messages = chats.window(conversationId)
      const history = chats.history(conversationId)
      // Holds the loaded messages before the window is emptied; the same list serves to restore
      // them and to discard their files.
      const hold = deletes.holdDeleted(conversationId, messages)
      current.forget(conversationId)
      chats.setWindow(conversationId, [])
      // With nothing before or after it, the empty window counts as complete, so there are no
      // further pages to ask for.
      chats.setHistory(conversationId, { ready: true, hasEarlier: false, hasLater: false })
      chats.changeConversation(conversationId, {
        ...previewOf(undefined),
        unreadCount: 0,
        updatedAt: chats.timeNow(conversationId),
      })
      // Filled inside the callback and read only after it has succeeded.
      let files: string[] = []
      try {
        await outbox.cancelQueuedRoom(conversationId, async () => {
          files = await (await writes()).clearEncryptedConversationHistory(conversationId)
        })
      } catch (error) {
        if (matter.current) {
          // A window further up doesn't reach to what came meanwhile.
          if (history.hasLater)
            chats.setWindow(conversationId, chats.window(conversationId).filter(isPending))
          // Comes after the filter above, because refusing merges the old messages into whatever
          // the window holds at that moment. The old history marks go back last.
          hold.refuse()
          chats.setHistory(conversationId, history)
        }
        throw error
      }
      hold.confirm()
      // Files are discarded only now that the deletion is certain: those the service named and
      // those of the messages that were loaded.
      messageWrites.discard([...files, ...messages.flatMap(sealedPaths)])
      await purge((cache) => cache.removeRoom(conversationId))
      inBackground(outbox.flushOutbox(true)) // what was written meanwhile
    },

    async deleteConversation(conversationId: string) {
      const row = known(conversationId, 'Группа не найдена')
      // For groups only the owner may do this; a direct chat can be deleted by either person.
      if (row.type === 'group' && row.ownerId !== userId) {
        throw new Error('Только владелец может удалить группу')
      }
      // Collected first, because remove() drops the window the paths are read from.
      const files = chats.window(conversationId).flatMap(sealedPaths)
      await remove(conversationId, async () => {
        const left = await (await writes()).deleteEncryptedConversation(conversationId)
        messageWrites.discard([...files, ...left])
      })
    },

    async leaveGroup(conversationId: string) {
      const row = known(conversationId, 'Группа не найдена')
      if (row.type !== 'group') throw new Error('Группа не найдена')
      if (row.ownerId === userId) {
        throw new Error('Владелец не может покинуть группу. Передайте владельца или удалите группу.')
      }
      // The writes are loaded inside the step, so the chat leaves the screen without waiting for
      // them, and a failed load restores it just as a refusal does.
      await remove(conversationId, async () => (await writes()).leaveEncryptedGroup(conversationId))
    },
  }
}
