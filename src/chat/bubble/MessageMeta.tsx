/*
 * Renders the time of a message, a mark when it was edited and, for own messages alone, an icon
 * for its status. The status selects the icon, the translation key of its label and the CSS class,
 * so each status needs its entry in `messageStatusIcon`.
 */
import type { Voice } from '../../i18n/index.ts'
import type { Message } from '../../messaging/index.ts'
import { Icon } from '../../ui/index.ts'
import { messageTime } from '../timeline/rows/days.ts'
import css from './MessageMeta.module.css'
import { messageStatusIcon } from './status.ts'

/** When a message was written, and what became of an own one. `overlay`: on whatever lies below. */
export function MessageMeta({
  message,
  voice: { t, language },
  own,
  overlay = false,
}: {
  message: Message
  voice: Voice
  own: boolean
  overlay?: boolean
}) {
  const { createdAt, editedAt, status } = message
  const { icon, label } = messageStatusIcon[status]
  return (
    <span className={overlay ? css.overlay : css.meta}>
      <time dateTime={createdAt}>
        {editedAt && 'изменено · '}
        {messageTime(message, language)}
      </time>
      {own && <Icon icon={icon} size={15} label={t(label)} className={css[status]} />}
    </span>
  )
}
