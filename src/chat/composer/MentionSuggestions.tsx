import { Avatar, discColor, HapticPressable } from '../../ui/index.ts'
import { useConversation } from '../../messaging/index.ts'
import { useChat, useSlice } from '../useChat.ts'
import css from './MentionSuggestions.module.css'
import { mentionedMembers, mentionQueryAt } from './mentions.ts'

/** Whom an "@" in a group may mean. */
export function MentionSuggestions() {
  const { draft, conversationId, userId } = useChat()
  const conversation = useConversation(conversationId)
  const query = useSlice(draft, ({ text, caret, editing }) =>
    editing ? undefined : mentionQueryAt(text, caret)?.query,
  )
  if (query === undefined || conversation?.type !== 'group') return null
  const members = mentionedMembers(conversation.members, query, userId)
  if (!members.length) return null

  function choose(handle: string) {
    const { text, caret } = draft.store.getState()
    const mention = mentionQueryAt(text, caret)
    if (mention) draft.insert(`@${handle} `, mention.start, mention.end)
  }

  return (
    <ul className={css.list}>
      {members.map(({ id, handle, displayName, avatarUrl }) => (
        <li key={id}>
          <HapticPressable
            className={css.person}
            aria-label={`@${handle}`}
            onPointerDown={(event) => event.preventDefault()}
            onPress={() => choose(handle)}
          >
            <Avatar size={34} label={displayName} uri={avatarUrl} backgroundColor={discColor(id)} />
            <span>
              <b>{displayName}</b>
              <small>@{handle}</small>
            </span>
          </HapticPressable>
        </li>
      ))}
    </ul>
  )
}
