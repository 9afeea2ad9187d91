import { chevronDown } from 'ionicons/icons'

import { useMessengerState } from '../../messaging/index.ts'
import { HapticPressable, Icon } from '../../ui/index.ts'
import { useChat, useSlice } from '../useChat.ts'
import css from './NewestButton.module.css'

/** The way back down, with the number of messages that came in meanwhile. */
export function NewestButton() {
  const { follow, conversationId } = useChat()
  const away = useSlice(follow, ({ atNewest }) => !atNewest)
  const unseen = useSlice(follow, (state) => state.unseen)
  /** Beyond what is loaded only the list of chats has counted. */
  const unread = useMessengerState(({ history, conversations }) =>
    history[conversationId]?.hasLater
      ? (conversations.find(({ id }) => id === conversationId)?.unreadCount ?? 0)
      : 0,
  )
  if (!away) return null
  const count = Math.max(unseen, unread)
  return (
    <HapticPressable
      className={css.button}
      aria-label="К последнему сообщению"
      onPress={() => void follow.jumpToLatest()}
    >
      <Icon icon={chevronDown} />
      {count > 0 && <span className={css.count}>{count > 99 ? '99+' : count}</span>}
    </HapticPressable>
  )
}
