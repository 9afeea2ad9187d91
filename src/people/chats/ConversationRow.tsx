/*
 * Draws one conversation as a pressable row and gathers the unread count, preview and time into a
 * description for screen readers. It keeps no state of its own: what changes comes in through
 * props, which lets memo skip rows whose props stayed the same. The preview and the current day
 * arrive ready-made, so the row works out its time, its icon and, in a direct chat, the other
 * person, whose id and presence feed the avatar.
 */
import {
  documentTextOutline,
  imageOutline,
  micOutline,
  notificationsOff,
  playCircleOutline,
  sparkles,
} from 'ionicons/icons'
import { memo } from 'react'
import type { Conversation, MessageVariety } from '../../messaging/index.ts'
import { AI_PLATFORM_ENABLED } from '../../page/navigation/index.ts'
import { Avatar, discColor, HapticPressable, Icon, type IconDrawing } from '../../ui/index.ts'
import { later } from '../../ui/later.tsx'
import css from './ConversationRow.module.css'
import { listTime } from './listTime.ts'

/**
 * Decided once, as the module loads: with the flag off this is null, its import() never runs, and
 * a chat with aiRoom set shows no activity either.
 */
const BrainRoomActivity = AI_PLATFORM_ENABLED
  ? later(async () => (await import('../../ai/activity/BrainRoomActivity.tsx')).BrainRoomActivity)
  : null

/**
 * The Record type makes a new message kind a compile error until it has an entry here. Undefined
 * is a valid entry and means no icon before the preview.
 */
const kindIcons: Record<MessageVariety, IconDrawing | undefined> = {
  text: undefined,
  image: imageOutline,
  sticker: imageOutline,
  audio: micOutline,
  video: playCircleOutline,
  videoNote: playCircleOutline,
  document: documentTextOutline,
}

type Props = {
  conversation: Conversation
  /** The last message as one line. */
  preview: string
  open: boolean
  currentUserId: string
  locale: string
  /**
   * A toDateString value. As a prop it gets past memo when the day changes, so a message from
   * 23:50 turns from a time into a date after midnight.
   */
  today: string
  avatarSize?: number
  tabIndex: number
  onOpen: (conversationId: string) => void
  onLongPress?: (conversation: Conversation) => void
}

export const ConversationRow = memo(function ConversationRow({
  conversation,
  preview,
  open,
  currentUserId,
  locale,
  today,
  avatarSize = 46,
  tabIndex,
  onOpen,
  onLongPress,
}: Props) {
  const { id, type, title, avatar, avatarUrl, members, unreadCount, lastMessageKind } = conversation
  // In the demo chats one is "me", whoever is signed in.
  const peer = type === 'direct' ? members.find(({ id }) => id !== currentUserId && id !== 'me') : undefined
  const kindIcon = lastMessageKind && kindIcons[lastMessageKind]
  // With 3 unread the description begins with 3; with none this is false, and filter(Boolean)
  // drops it so that no zero is read out.
  const unread = unreadCount > 0
  // An empty string when updatedAt can't be parsed, which the same filter leaves out.
  const time = listTime(conversation.updatedAt, locale, today)

  return (
    <HapticPressable
      tabIndex={tabIndex}
      aria-label={title}
      aria-description={[unread && unreadCount, preview, time].filter(Boolean).join(', ')}
      aria-current={open || undefined}
      className={unread ? `${css.row} ${css.unread}` : css.row}
      onPress={() => onOpen(id)}
      onLongPress={onLongPress && (() => onLongPress(conversation))}
      longPressMs={360}
    >
      <Avatar
        size={avatarSize}
        label={avatar || title}
        uri={avatarUrl}
        online={!!peer?.isOnline}
        backgroundColor={discColor(peer?.id ?? id)}
      />
      <span className={css.text}>
        <span className={css.line}>
          {AI_PLATFORM_ENABLED && conversation.aiRoom && (
            <Icon icon={sparkles} size={13} className={css.ai} />
          )}
          <b className={css.title}>{title}</b>
          {conversation.isMuted && <Icon icon={notificationsOff} size={15} />}
          <time dateTime={conversation.updatedAt}>{time}</time>
        </span>
        <span className={css.preview}>
          {kindIcon && <Icon icon={kindIcon} size={15} />}
          <span className={css.cut}>{preview}</span>
          {unread && <span className={css.badge}>{unreadCount}</span>}
        </span>
        {BrainRoomActivity && conversation.aiRoom && <BrainRoomActivity roomId={id} />}
      </span>
    </HapticPressable>
  )
})
