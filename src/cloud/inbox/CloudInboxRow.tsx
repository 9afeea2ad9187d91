/*
 * Draws one bot or channel as a pressable row with its disc, name, unread count, kind and preview.
 * One address from `hrefOfCloudChat` serves twice: a press opens it, and comparing it with the
 * current path tells whether the row is the open one.
 */
import type { CloudInboxChat } from '../../../supabase/functions/_cloud/contract.ts'
import { openBeside, usePath, useRouter } from '../../page/navigation/index.ts'
import { HapticPressable } from '../../ui/index.ts'
import { KindDisc } from '../kit/KindDisc.tsx'
import css from './CloudInboxRow.module.css'
import { hrefOfCloudChat } from './hrefOfCloudChat.ts'

const labels = { service: 'Официальный сервис', channel: 'Канал', bot: 'Бот' }

/**
 * `CloudInbox` gives one row a `tabIndex` of 0 and the others -1, which makes the list a single
 * Tab stop.
 */
type Props = { chat: CloudInboxChat; avatarSize?: number; tabIndex?: number }

/** A bot or a channel among the chats. */
export function CloudInboxRow({ chat, avatarSize, tabIndex }: Props) {
  const { id, kind, name, unread, preview } = chat
  const router = useRouter()
  const href = hrefOfCloudChat(chat)
  // The service's row counts as open at `/bots`, a channel with the id `x1` at `/cloud/x1`.
  const isOpen = usePath() === href

  return (
    <HapticPressable
      tabIndex={tabIndex}
      aria-current={isOpen || undefined}
      className={css.row}
      onPress={() => openBeside(router, href)}
    >
      <KindDisc id={id} kind={kind} size={avatarSize} />
      <span className={css.text}>
        <span className={css.line}>
          <b className={css.title}>{name}</b>
          {unread > 0 && <span className={css.unread}> · {unread}</span>}
        </span>
        <span className={css.preview}>
          <span className={css.cut}>
            {labels[kind]} · {preview || 'Открыть'}
          </span>
        </span>
      </span>
    </HapticPressable>
  )
}
