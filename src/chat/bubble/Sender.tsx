/*
 * Shows who wrote a message, as an avatar or as a name. An agent on the message takes precedence;
 * otherwise both components look the sender up among the members of the open conversation and use
 * a general label when nobody is found.
 */
import { useTranslation } from '../../i18n/index.ts'
import { useMessengerState, type Message, type MessageAgent } from '../../messaging/index.ts'
import { AI_PLATFORM_ENABLED } from '../../page/navigation/index.ts'
import { Avatar, discColor } from '../../ui/index.ts'
import { useChat, useSlice } from '../useChat.ts'
import css from './MessageBubble.module.css'

/**
 * Undefined when the conversation or the member is missing, so callers need a fallback.
 */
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

/** It has no second line that says what it is for. */
const isBrain = ({ id, role }: MessageAgent) => !role || /^ruvo-(ai|brain)/.test(id)

export function SenderName({ message }: { message: Message }) {
  const { t } = useTranslation()
  const member = useSender(message)
  // Read for every message, agent or not, because hooks can't be called conditionally. Until
  // `names` is there, agents get the plain name below.
  const names = useSlice(useChat().aiRoom, (state) => state.names)
  const { agent } = message
  if (agent && names) return <names.AgentName agent={agent} roomId={message.conversationId} />
  const name = (
    <b className={css.from} dir="auto">
      {agent ? `${agent.emoji} ${agent.name}` : (member?.displayName ?? t('common.participant'))}
    </b>
  )
  // An agent without a role gets the `brain` class whatever its id is.
  return agent && AI_PLATFORM_ENABLED ? (
    <div className={isBrain(agent) ? css.brain : css.specialist}>{name}</div>
  ) : (
    name
  )
}
