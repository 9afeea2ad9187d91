import { useConversation, type GroupMember } from '../../messaging/index.ts'
import { useChat, useSlice } from '../useChat.ts'
import { mentionedMembers, mentionQueryAt } from './mentions.ts'

const NOBODY: readonly GroupMember[] = []

/** Whom the "@" before the caret may mean, and how one of them is put in its place. */
export function useMentions() {
  const { draft, conversationId, userId } = useChat()
  const conversation = useConversation(conversationId)
  const query = useSlice(draft, ({ text, caret, editing }) =>
    editing ? undefined : mentionQueryAt(text, caret)?.query,
  )
  const isOpen = query !== undefined && conversation?.type === 'group'

  return {
    members: isOpen ? mentionedMembers(conversation.members, query, userId) : NOBODY,
    choose({ handle }: GroupMember) {
      const { text, caret } = draft.store.getState()
      const mention = mentionQueryAt(text, caret)
      if (mention) draft.insert(`@${handle} `, mention.start, mention.end)
    },
  }
}
