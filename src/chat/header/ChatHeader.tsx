/*
 * Draws the usual top bar of a chat: who it is with, and the buttons that start calls, search and
 * the menu. Those buttons only hand over to the parts given by useChat, and the call buttons
 * appear only where native calls are available. Name, avatar and presence live in a component of
 * their own, keyed by the conversation, so another chat mounts it anew instead of reusing its
 * state.
 */
import { callOutline, chevronBack, ellipsisHorizontal, searchOutline, videocamOutline } from 'ionicons/icons'

import { useCalls } from '../../calls/index.ts'
import { useTranslation } from '../../i18n/index.ts'
import { ChatPresenceLabel, useChatPresence, useConversation } from '../../messaging/index.ts'
import { useRouter } from '../../page/navigation/index.ts'
import { Avatar, discColor, HapticPressable, IconButton, useWideWindow } from '../../ui/index.ts'
import { useChat } from '../useChat.ts'
import css from './ChatHeader.module.css'

export function ChatHeader() {
  const { t } = useTranslation()
  const { search, menu, calls, conversationId } = useChat()
  const { nativeCallsAvailable } = useCalls()
  const router = useRouter()
  // A wide window gets no back button.
  const wide = useWideWindow()
  return (
    <header className={css.header}>
      {!wide && (
        <IconButton
          icon={chevronBack}
          label={t('common.back')}
          className={`${css.bar} ${css.back}`}
          onPress={router.back}
        />
      )}
      <Identity key={conversationId} />
      <div className={css.actions}>
        {nativeCallsAvailable && (
          <>
            <IconButton
              icon={videocamOutline}
              label="Начать видеозвонок"
              onPress={() => void calls.start('video')}
            />
            <IconButton
              icon={callOutline}
              label="Начать аудиозвонок"
              onPress={() => void calls.start('audio')}
            />
          </>
        )}
        <IconButton icon={searchOutline} label="Поиск по сообщениям" onPress={search.open} />
        <IconButton icon={ellipsisHorizontal} label="Действия с чатом" onPress={menu.open} />
      </div>
    </header>
  )
}

/** Whom one talks to. The other person's clock ticks here and draws nothing else. */
function Identity() {
  const { t } = useTranslation()
  const router = useRouter()
  const { conversationId, userId } = useChat()
  const conversation = useConversation(conversationId)
  const isGroup = conversation?.type === 'group'
  // The first member who isn't the user. It stays undefined in a group, while the conversation
  // isn't there, and where the user is the only member.
  const peer = isGroup ? undefined : conversation?.members.find(({ id }) => id !== userId)
  // Hooks have to run in the same order on every render, so this one is called even without a
  // peer, with false as its last argument, and the early return comes only after it.
  const { online, label } = useChatPresence(conversationId, peer?.id, !!peer)
  if (!conversation) return null

  const { title, avatar, avatarUrl, memberCount } = conversation
  // A peer with the id "u2" leads to "/profile/u2". Without group or peer this is undefined, and
  // the press handler then goes nowhere.
  const about = isGroup ? `/group-info/${conversationId}` : peer && `/profile/${peer.id}`
  return (
    <HapticPressable
      className={css.who}
      aria-label={`${isGroup ? 'Открыть участников группы' : 'Открыть профиль собеседника'}: ${title}`}
      aria-description={isGroup ? 'Показывает список участников' : 'Показывает профиль пользователя'}
      onPress={() => about && router.push(about)}
    >
      <Avatar
        size={40}
        label={avatar || title}
        uri={avatarUrl}
        online={online}
        backgroundColor={discColor(peer?.id ?? conversationId)}
      />
      <div className={css.names}>
        <h2 title={title}>{title}</h2>
        {isGroup && <span>{t('chat.member', { count: memberCount })}</span>}
        {peer && (
          <ChatPresenceLabel
            online={online}
            label={label}
            onlineColor="var(--onlineText)"
            mutedColor="var(--quietText)"
          />
        )}
      </div>
    </HapticPressable>
  )
}
