/*
 * Heads the room's info screen with its picture, title, marks and the number of people and agents.
 */
import { useTranslation } from '../../../i18n/index.ts'
import type { Conversation } from '../../../messaging/index.ts'
import { Avatar, discColor } from '../../../ui/index.ts'
import { AppChip } from '../../kit/index.ts'
import css from './RoomHero.module.css'

/**
 * Either may be undefined while it is unknown. Without a chat a general title and one person are
 * shown; without a number of agents an ellipsis is, while 0 is shown as 0.
 */
type Props = { roomId: string; chat: Conversation | undefined; agents: number | undefined }

export function RoomHero({ roomId, chat, agents }: Props) {
  const { t } = useTranslation()
  return (
    <div className={css.hero}>
      <Avatar
        size={84}
        label={chat?.title || 'AI'}
        uri={chat?.avatarUrl}
        backgroundColor={discColor(roomId)}
      />
      <h2>{chat?.title || t('aiPlatform.create.marketingRoom')}</h2>
      <div className={css.chips}>
        <AppChip active label={t('aiPlatform.room.aiRoom')} />
        <AppChip label={t('aiPlatform.room.secure')} />
      </div>
      <p>
        {t('aiPlatform.room.peopleCount', { count: chat?.memberCount ?? 1 })} · {agents ?? '…'} AI
      </p>
    </div>
  )
}
