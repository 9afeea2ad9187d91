/*
 * Surrounds a photo or film, passed as `children`, with its forwarded line, time and reactions.
 * The caption decides the layout: without one, time and chips lie over the picture; with one, they
 * move into a block below, after the text.
 */
import type { ReactNode } from 'react'

import { ForwardedHeader } from './ForwardedHeader.tsx'
import { MessageMeta } from './MessageMeta.tsx'
import type { BodyProps } from './bodies/body.ts'
import css from './PictureFrame.module.css'
import { ReactionChips } from './ReactionChips.tsx'
import { linkify } from './text/linkify.tsx'

/** A photo or a film with all that belongs to it: on the picture, or with the caption below. */
export function PictureFrame({ message, voice, own, children }: BodyProps & { children: ReactNode }) {
  const { attachment, forwardedFrom, reactions } = message
  // A caption of nothing but spaces trims to an empty string and counts as none.
  const caption = attachment?.caption?.trim()
  // Placed in just one of the two branches below, so `overlay` has to follow the same test as the
  // layout.
  const meta = <MessageMeta message={message} voice={voice} own={own} overlay={!caption} />
  const chips = !!reactions?.length && <ReactionChips message={message} />
  return (
    <>
      <div className={caption ? css.captioned : css.view} data-picture>
        {children}
        {forwardedFrom && <ForwardedHeader name={forwardedFrom.senderName} overlay />}
        {!caption && (
          <>
            {chips && <div className={css.chips}>{chips}</div>}
            {meta}
          </>
        )}
      </div>
      {caption && (
        <div className={own ? css.ownCaption : css.caption}>
          {linkify(caption)}
          {meta}
          {chips}
        </div>
      )}
    </>
  )
}
