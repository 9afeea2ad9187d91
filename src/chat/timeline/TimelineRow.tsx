import { checkmark } from 'ionicons/icons'
import { memo } from 'react'

import type { Voice } from '../../i18n/index.ts'
import { varietyOf, type Message } from '../../messaging/index.ts'
import { Icon } from '../../ui/index.ts'
import { later } from '../../ui/later.tsx'
import { isOwnMessage } from '../actions/operations.ts'
import { bodies } from '../bubble/bodies/index.ts'
import { MessageBubble } from '../bubble/MessageBubble.tsx'
import { SenderAvatar } from '../bubble/Sender.tsx'
import { useChat } from '../useChat.ts'
import type { ChatView } from '../view.ts'
import { chatDateLabel } from './rows/days.ts'
import type { TimelineRow as Row } from './rows/rows.ts'
import css from './TimelineRow.module.css'

const CallRow = later(async () => (await import('../calls/CallRow.tsx')).CallRow)

const ALBUM_PX = 366
const CALL_PX = 68
const AROUND_PX = 8

type Props = {
  row: Row
  /** Handed down: hundreds of rows that each listen for a change of language take their time to come and go. */
  voice: Voice
  userId: string
  inGroup: boolean
  selecting: boolean
  selected: boolean
  /** For an album, whose photos are chosen one by one. */
  chosen: ReadonlySet<string> | undefined
  /** Where a jump or a search has led, or what a menu is about. */
  marked: boolean
  /** The Tab key stops here. */
  isStop: boolean
}

export const TimelineRow = memo(function TimelineRow({
  row: { message, album, call, startsDay, continues, goesOn },
  voice,
  userId,
  inGroup,
  selecting,
  selected,
  chosen,
  marked,
  isStop,
}: Props) {
  const chat = useChat()
  const own = !message.agent && isOwnMessage(message, userId)
  const height = call ? CALL_PX : guess(message, !!album, chat)
  const look = [
    css.row,
    own && css.own,
    continues && css.continues,
    goesOn && css.goesOn,
    ((selected && !album) || marked) && css.marked,
  ]
  return (
    <article
      className={css.place}
      style={height ? { containIntrinsicSize: `auto ${height}px` } : undefined}
      data-message={message.id}
      tabIndex={isStop ? 0 : -1}
    >
      {startsDay && <p className={css.day}>{chatDateLabel(message.createdAt, voice.language)}</p>}
      {call ? (
        <div className={marked ? css.markedCall : css.callPlace}>
          <CallRow call={call} rowId={message.id} selecting={selecting} selected={selected} />
        </div>
      ) : (
        <div className={look.filter(Boolean).join(' ')}>
          {selecting && !album && <Marker selected={selected} />}
          {inGroup && !own && (
            <span className={css.person}>
              <SenderAvatar message={message} />
            </span>
          )}
          <MessageBubble
            message={message}
            voice={voice}
            own={own}
            inGroup={inGroup}
            album={album}
            chosen={chosen}
          />
        </div>
      )}
    </article>
  )
})

/** Rows that were never drawn stand in the list too: the truer their height, the calmer the scrollbar. */
function guess(message: Message, isAlbum: boolean, chat: ChatView): number | undefined {
  if (isAlbum) return ALBUM_PX
  const body = bodies[varietyOf(message)].guess?.(message, chat)
  return body && body + AROUND_PX
}

/** Pressed like everything else in the row. */
const Marker = ({ selected }: { selected: boolean }) => (
  <button
    type="button"
    tabIndex={-1}
    className={selected ? css.chosen : css.marker}
    aria-pressed={selected}
    aria-label={selected ? 'Снять выбор с сообщения' : 'Выбрать сообщение'}
  >
    {selected && <Icon icon={checkmark} size={15} />}
  </button>
)
