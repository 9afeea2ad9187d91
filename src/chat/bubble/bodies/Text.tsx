/*
 * Shows text in one of three forms: an agent's message as formatted text, a lone emoji drawn big,
 * or text with links and a preview of one of them. Frame, view and guess all ask `emojiOf`, so
 * they agree on which messages are big emoji.
 */
import { standaloneEmoji } from '../../../media/emoji/index.ts'
import { firstPreviewUrl } from '../../../messaging/index.ts'
import { LinkPreviewCard } from '../link/LinkPreviewCard.tsx'
import { FormattedMessageText } from '../text/FormattedMessageText.tsx'
import { linkify } from '../text/linkify.tsx'
import { BIG_EMOJI_PX, BigEmoji } from './BigEmoji.tsx'
import type { Body, BodyProps } from './body.ts'

/**
 * An agent's message is never drawn as a big emoji, even if its text is one.
 */
const emojiOf = ({ agent, plaintext }: BodyProps['message']) =>
  agent ? undefined : standaloneEmoji(plaintext)

export const text: Body = {
  frameOf: (message) => (emojiOf(message) ? 'bare' : 'bubble'),
  View: Text,
  guess: (message) => (emojiOf(message) ? BIG_EMOJI_PX : undefined),
}

function Text({ message }: BodyProps) {
  const { plaintext, agent } = message
  if (agent) return <FormattedMessageText text={plaintext} />
  const emoji = emojiOf(message)
  if (emoji) return <BigEmoji messageId={message.id} emoji={emoji} />
  // The card below is keyed by this address, so an edited link starts a fresh card instead of
  // keeping the old preview.
  const link = firstPreviewUrl(plaintext)
  return (
    <>
      {linkify(plaintext)}
      {link && <LinkPreviewCard key={link} url={link} message={message} />}
    </>
  )
}
