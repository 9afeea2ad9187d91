import { arrowRedo } from 'ionicons/icons'
import { memo, type ReactNode } from 'react'

import { useTranslation, type Voice } from '../../i18n/index.ts'
import { firstPreviewUrl, type Message } from '../../messaging/index.ts'
import { Icon } from '../../ui/index.ts'
import { localizedMessageText } from '../messageText.ts'
import { LinkPreviewCard } from './link/LinkPreviewCard.tsx'
import css from './MessageBubble.module.css'
import { MessageMeta } from './MessageMeta.tsx'
import { ReactionChips } from './ReactionChips.tsx'
import { ReplyQuote } from './ReplyQuote.tsx'
import { SenderName } from './Sender.tsx'
import { standaloneEmoji } from './standaloneEmoji.ts'
import { FormattedMessageText } from './text/FormattedMessageText.tsx'
import { linkify } from './text/linkify.tsx'

type Props = { message: Message; voice: Voice; own: boolean; inGroup: boolean }

/** One message. It is drawn again only when the message itself changes. */
export const MessageBubble = memo(function MessageBubble({ message, voice, own, inGroup }: Props) {
  const { kind, plaintext, agent, replyToId, forwardedFrom, reactions } = message
  const emoji = kind === 'text' && !agent ? standaloneEmoji(plaintext) : undefined
  const link = kind === 'text' && !agent ? firstPreviewUrl(plaintext) : null
  return (
    <div className={emoji ? css.bare : own ? css.own : css.bubble} data-bubble>
      {inGroup && !own && <SenderName message={message} />}
      {forwardedFrom && <ForwardedHeader name={forwardedFrom.senderName} />}
      {replyToId && <ReplyQuote messageId={replyToId} />}
      {emoji ? <span className={css.emoji}>{emoji}</span> : wordsOf(message)}
      {link && <LinkPreviewCard key={link} url={link} message={message} />}
      <MessageMeta message={message} voice={voice} own={own} overlay={!!emoji} />
      {!!reactions?.length && <ReactionChips message={message} />}
    </div>
  )
})

function wordsOf(message: Message): ReactNode {
  const { kind, plaintext, agent } = message
  if (agent) return <FormattedMessageText text={plaintext} />
  return kind === 'text' ? linkify(plaintext) : <FileName message={message} />
}

function FileName({ message: { kind, plaintext, attachment } }: { message: Message }) {
  const { t } = useTranslation()
  const caption = attachment?.caption?.trim()
  return (
    <>
      <b className={css.file}>{localizedMessageText(kind, plaintext, t)}</b>
      {caption && linkify(`\n${caption}`)}
    </>
  )
}

const ForwardedHeader = ({ name }: { name: string }) => (
  <span className={css.forwarded}>
    <Icon icon={arrowRedo} size={13} />
    <span>Переслано от {name}</span>
  </span>
)
