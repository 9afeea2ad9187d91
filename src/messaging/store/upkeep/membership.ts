// Notices chats that one has left or come into, in case the event about it was lost.
import type { Matter } from '../../../lib/work/matter.ts'
import type { ConversationList } from '../../backend/conversationList.ts'
import type { Chats } from '../chats.ts'
import type { ListRefresh } from '../list/refresh.ts'
import type { Purge } from '../purge.ts'

export function createMembershipPoll({
  chats,
  matter,
  conversations,
  list,
  purge,
}: {
  chats: Chats
  matter: Matter
  conversations: ConversationList
  list: ListRefresh
  purge: Purge
}) {
  return async function poll() {
    // Taken before the question is sent, so a chat that joins the list during the wait isn't
    // mistaken for one that was left. With a and b before and b and c in the answer, a was left
    // and c is new.
    const before = new Set(chats.get().conversations.map(({ id }) => id))
    const active = new Set(await matter.still(conversations.loadActiveConversationIds()))
    const left = [...before].filter((id) => !active.has(id))
    if (left.length) {
      for (const id of left) chats.overtake(id)
      // The list is read anew here, or changes made during the wait would be lost.
      chats.setList(chats.get().conversations.filter(({ id }) => !left.includes(id)))
      chats.dropWindows(left)
      await purge(async (cache) => {
        for (const id of left) await cache.removeRoom(id, true)
      })
    }
    // A hidden chat is active but not in the list; without this check it would cause a refresh in
    // every round.
    const isNew = (id: string) => !chats.conversation(id) && !conversations.isHidden(id)
    if ([...active].some(isNew)) await list.refreshAfterChange()
  }
}
