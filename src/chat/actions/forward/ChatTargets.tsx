import { send } from 'ionicons/icons'
import { useState } from 'react'

import { useMessenger, type Conversation } from '../../../messaging/index.ts'
import { Avatar, discColor, HapticPressable, Icon, Spinner } from '../../../ui/index.ts'
import { VirtualList } from '../../../ui/list/VirtualList.tsx'
import css from './ChatTargets.module.css'

const ROW_PX = 66
const EDGES_PX = 7

type Props = {
  /** Where something is being sent right now: then no other can be chosen. */
  target: string | null
  /** The line below the title. */
  detailOf: (chat: Conversation) => string
  onChoose: (conversationId: string) => void
}

/** Every chat, for whoever has something to send there. */
export function ChatTargets({ target, detailOf, onChoose }: Props) {
  const { store } = useMessenger()
  // As they stood at first: what is sent, and what comes in, moves no row under the pointer.
  const [chats] = useState(() => store.getState().conversations)
  return (
    <div className={css.chats} style={{ height: chats.length * ROW_PX + EDGES_PX }}>
      <VirtualList items={chats} keyOf={({ id }) => id} rowHeight={ROW_PX}>
        {(chat, tabIndex) => (
          <Target
            chat={chat}
            detail={detailOf(chat)}
            tabIndex={tabIndex}
            isBusy={chat.id === target}
            disabled={!!target}
            onPress={() => onChoose(chat.id)}
          />
        )}
      </VirtualList>
    </div>
  )
}

type TargetProps = {
  chat: Conversation
  detail: string
  tabIndex: 0 | -1
  isBusy: boolean
  disabled: boolean
  onPress: () => void
}

function Target({ chat, detail, isBusy, ...press }: TargetProps) {
  const me = useMessenger().store.getState().actorId
  const { id, type, title, avatar, avatarUrl, members } = chat
  const peer = type === 'direct' ? members.find((member) => member.id !== me) : undefined
  return (
    <HapticPressable {...press} className={css.row} aria-busy={isBusy || undefined}>
      <Avatar size={43} label={avatar || title} uri={avatarUrl} backgroundColor={discColor(peer?.id ?? id)} />
      <span className={css.names}>
        <b className={css.name}>{title}</b>
        <span className={css.detail}>{detail}</span>
      </span>
      <span className={css.go}>{isBusy ? <Spinner /> : <Icon icon={send} size={18} />}</span>
    </HapticPressable>
  )
}
