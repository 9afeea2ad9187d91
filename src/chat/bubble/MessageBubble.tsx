import { memo } from 'react'

import type { Voice } from '../../i18n/index.ts'
import { varietyOf, type Message } from '../../messaging/index.ts'
import { bodies } from './bodies/index.ts'
import { ForwardedHeader } from './ForwardedHeader.tsx'
import css from './MessageBubble.module.css'
import { MessageMeta } from './MessageMeta.tsx'
import { PictureFrame } from './PictureFrame.tsx'
import { ReactionChips } from './ReactionChips.tsx'
import { ReplyQuote } from './ReplyQuote.tsx'
import { SenderName } from './Sender.tsx'

type Props = { message: Message; voice: Voice; own: boolean; inGroup: boolean }

/** One message. It is drawn again only when the message itself changes. */
export const MessageBubble = memo(function MessageBubble({ message, voice, own, inGroup }: Props) {
  const { replyToId, forwardedFrom, reactions } = message
  const { frameOf, View } = bodies[varietyOf(message)]
  const frame = frameOf(message)
  const look = { bubble: own ? css.own : css.bubble, bare: css.bare, picture: css.picture }
  const body = <View message={message} voice={voice} own={own} />
  return (
    <div className={look[frame]} data-bubble>
      {inGroup && !own && <SenderName message={message} />}
      {forwardedFrom && frame !== 'picture' && <ForwardedHeader name={forwardedFrom.senderName} />}
      {replyToId && <ReplyQuote messageId={replyToId} />}
      {frame === 'picture' ? (
        <PictureFrame message={message} voice={voice} own={own}>
          {body}
        </PictureFrame>
      ) : (
        <>
          {body}
          <MessageMeta message={message} voice={voice} own={own} overlay={frame === 'bare'} />
          {!!reactions?.length && <ReactionChips message={message} />}
        </>
      )}
    </div>
  )
})
