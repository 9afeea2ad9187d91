/*
 * Draws one message by looking up the body for its variety, asking that body which frame it wants,
 * and arranging the name, forwarded line, quote, body, time and reactions around it. Photos sent
 * together leave early for the album layout. For a picture, PictureFrame takes over the time, the
 * reactions and the forwarded line, so they are left out here.
 */
import { memo } from 'react'

import { varietyOf } from '../../messaging/index.ts'
import { ChatImageAlbum } from './album/ChatImageAlbum.tsx'
import type { BodyProps } from './bodies/body.ts'
import { bodies } from './bodies/index.ts'
import { ForwardedHeader } from './ForwardedHeader.tsx'
import css from './MessageBubble.module.css'
import { MessageMeta } from './MessageMeta.tsx'
import { PictureFrame } from './PictureFrame.tsx'
import { ReactionChips } from './ReactionChips.tsx'
import { ReplyQuote } from './ReplyQuote.tsx'
import { SenderName } from './Sender.tsx'

type Props = BodyProps & { inGroup: boolean }

/** One message. It is drawn again only when the message itself changes. */
export const MessageBubble = memo(function MessageBubble({ inGroup, ...body }: Props) {
  const { message, voice, own } = body
  const { replyToId, forwardedFrom, reactions } = message
  const { frameOf, View } = bodies[varietyOf(message)]
  const frame = frameOf(message)
  // Comes before the single-message layout because `message` is just the newest photo here, and
  // the body's own view would show that one alone.
  if (body.album) return <ChatImageAlbum {...body} album={body.album} inGroup={inGroup} />
  const look = {
    bubble: own ? css.own : css.bubble,
    bare: own ? css.ownBare : css.bare,
    picture: css.picture,
  }
  // False for a picture: PictureFrame places time and chips itself, and they would otherwise
  // appear twice.
  const content = frame !== 'picture' && (
    <>
      <View {...body} />
      <MessageMeta message={message} voice={voice} own={own} overlay={frame === 'bare'} />
      {!!reactions?.length && <ReactionChips message={message} />}
    </>
  )
  return (
    <div className={look[frame]} data-bubble>
      {inGroup && !own && <SenderName message={message} />}
      {forwardedFrom && frame !== 'picture' && <ForwardedHeader name={forwardedFrom.senderName} />}
      {replyToId && <ReplyQuote messageId={replyToId} />}
      {frame === 'picture' && (
        <PictureFrame {...body}>
          <View {...body} />
        </PictureFrame>
      )}
      {frame === 'bare' && <div className={css.body}>{content}</div>}
      {frame === 'bubble' && content}
    </div>
  )
})
