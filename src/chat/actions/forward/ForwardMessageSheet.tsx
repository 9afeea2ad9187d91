import { arrowRedoOutline, send } from 'ionicons/icons'
import { useState } from 'react'

import { useTranslation } from '../../../i18n/index.ts'
import { localizedMessageText, useMessenger, varietyOf, type Conversation } from '../../../messaging/index.ts'
import {
  Avatar,
  BottomSheet,
  discColor,
  HapticPressable,
  Icon,
  SheetCancelButton,
  SheetHeading,
  Spinner,
} from '../../../ui/index.ts'
import { VirtualList } from '../../../ui/list/VirtualList.tsx'
import { useChat, useSlice } from '../../useChat.ts'
import css from './ForwardMessageSheet.module.css'

const ROW_PX = 66
const EDGES_PX = 7

/** Asks which chat to forward to. */
export function ForwardMessageSheet() {
  const { t } = useTranslation()
  const { forwarding } = useChat()
  const messages = useSlice(forwarding, (state) => state.messages)
  const target = useSlice(forwarding, (state) => state.target)
  // The words stay while the sheet slides away.
  const [shown, setShown] = useState(messages)
  if (messages.length && messages !== shown) setShown(messages)

  const count = shown.length
  const [only] = shown
  const title = count > 1 ? `Переслать сообщения: ${count}` : 'Переслать сообщение'
  const text =
    count > 1
      ? `${count} сообщений будут отправлены по порядку`
      : only && localizedMessageText(varietyOf(only), only.plaintext, t)
  return (
    <BottomSheet
      visible={messages.length > 0}
      label={title}
      busy={!!target}
      onClose={forwarding.close}
      dragHeading
      className={css.sheet}
    >
      <SheetHeading
        icon={arrowRedoOutline}
        title={title}
        text={text ?? ''}
        busy={!!target}
        onClose={forwarding.close}
      />
      <Targets target={target} onChoose={(id) => void forwarding.forwardTo(id)} />
      <SheetCancelButton disabled={!!target} onClose={forwarding.close} />
    </BottomSheet>
  )
}

type TargetsProps = { target: string | null; onChoose: (conversationId: string) => void }

function Targets({ target, onChoose }: TargetsProps) {
  const { store } = useMessenger()
  // As they stood when the sheet came: what is sent, and what comes in, moves no row under the pointer.
  const [chats] = useState(() => store.getState().conversations)
  return (
    <div className={css.chats} style={{ height: chats.length * ROW_PX + EDGES_PX }}>
      <VirtualList items={chats} keyOf={({ id }) => id} rowHeight={ROW_PX}>
        {(chat, tabIndex) => (
          <Target
            chat={chat}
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
  tabIndex: 0 | -1
  isBusy: boolean
  disabled: boolean
  onPress: () => void
}

function Target({ chat, isBusy, ...press }: TargetProps) {
  const { userId } = useChat()
  const { id, type, title, avatar, avatarUrl, memberCount, members } = chat
  const peer = type === 'direct' ? members.find((member) => member.id !== userId) : undefined
  return (
    <HapticPressable {...press} className={css.row} aria-busy={isBusy || undefined}>
      <Avatar size={43} label={avatar || title} uri={avatarUrl} backgroundColor={discColor(peer?.id ?? id)} />
      <span className={css.names}>
        <b className={css.name}>{title}</b>
        <span>{type === 'group' ? `${memberCount} участников` : 'Личный чат'}</span>
      </span>
      <span className={css.go}>{isBusy ? <Spinner /> : <Icon icon={send} size={18} />}</span>
    </HapticPressable>
  )
}
