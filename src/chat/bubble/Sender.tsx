import { useTranslation } from '../../i18n/index.ts'
import { useMessengerState, type Message } from '../../messaging/index.ts'
import { Avatar, discColor } from '../../ui/index.ts'
import { useChat, useSlice } from '../useChat.ts'
import css from './MessageBubble.module.css'

function useSender({ senderId }: Message) {
  const { conversationId } = useChat()
  return useMessengerState(({ conversations }) =>
    conversations.find(({ id }) => id === conversationId)?.members.find(({ id }) => id === senderId),
  )
}

/** Beside what others write in a group. */
export function SenderAvatar({ message }: { message: Message }) {
  const member = useSender(message)
  const { agent, senderId } = message
  return agent ? (
    <Avatar size={28} label={agent.emoji} backgroundColor="var(--primarySoft)" />
  ) : (
    <Avatar
      size={28}
      label={member?.displayName ?? '?'}
      uri={member?.avatarUrl}
      backgroundColor={discColor(senderId)}
    />
  )
}

export function SenderName({ message }: { message: Message }) {
  const { t } = useTranslation()
  const member = useSender(message)
  const opened = useSlice(useChat().aiRoom, (state) => state.opened)
  const { agent } = message
  if (agent && opened) return <opened.AgentName agent={agent} roomId={message.conversationId} />
  return (
    <b className={css.from} dir="auto">
      {agent ? `${agent.emoji} ${agent.name}` : (member?.displayName ?? t('common.participant'))}
    </b>
  )
}
