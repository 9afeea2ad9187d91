/*
 * Lays photos that were sent together into one bubble: name and quote on top, tiles in the middle,
 * one caption with a common time and status below. The places come from `albumTiles` as fractions
 * and become percentages. Each tile carries its own reactions and chosen mark, while the foot is
 * given a message that `summary` puts together from the whole album.
 */
import { checkmark, imageOutline } from 'ionicons/icons'

import type { Message, MessageStatus } from '../../../messaging/index.ts'
import { Icon } from '../../../ui/index.ts'
import type { AlbumItem } from '../../timeline/rows/albums.ts'
import type { BodyProps } from '../bodies/body.ts'
import { MessageMeta } from '../MessageMeta.tsx'
import { ReactionChips } from '../ReactionChips.tsx'
import { ReplyQuote } from '../ReplyQuote.tsx'
import { SenderName } from '../Sender.tsx'
import { SteadyImage } from '../SteadyImage.tsx'
import { linkify } from '../text/linkify.tsx'
import { albumTiles } from './albumTiles.ts'
import css from './ChatImageAlbum.module.css'

type Props = BodyProps & { album: readonly AlbumItem[]; inGroup: boolean }

/** Photos that were sent together. Each is pressed, answered and chosen by itself. */
export function ChatImageAlbum({ message, album, chosen, voice, own, inGroup }: Props) {
  // The first caption that isn't blank stands for the whole album.
  const caption = album.map(({ attachment }) => attachment?.caption?.trim()).find(Boolean)
  // Holds exactly one tile for each photo, in the same order, so `tiles[index]` below is always
  // defined.
  const tiles = albumTiles(album.length)
  const isNamed = inGroup && !own
  return (
    <div className={own ? css.own : css.album} data-bubble>
      {(isNamed || message.replyToId) && (
        <div className={css.head}>
          {isNamed && <SenderName message={message} />}
          {message.replyToId && <ReplyQuote messageId={message.replyToId} />}
        </div>
      )}
      <div className={css.tiles}>
        {album.map((photo, index) => {
          const { x, y, width, height } = tiles[index]
          // In an album of two, the second photo gets left 50%, top 0%, width 50% and height 100%.
          const place = { left: share(x), top: share(y), width: share(width), height: share(height) }
          return (
            <div
              key={photo.id}
              className={css.tile}
              style={place}
              data-photo={photo.albumPlaceholder ? '' : photo.id}
            >
              <Photo photo={photo} label={`Фото ${index + 1} из ${album.length}`} />
              {chosen?.has(photo.id) && (
                <span className={css.chosen}>
                  <Icon icon={checkmark} size={15} />
                </span>
              )}
              {!!photo.reactions?.length && !photo.albumPlaceholder && (
                <div className={css.chips}>
                  <ReactionChips message={photo} />
                </div>
              )}
            </div>
          )
        })}
      </div>
      <div className={css.foot}>
        {caption && linkify(caption)}
        <MessageMeta message={summary(album)} voice={voice} own={own} />
      </div>
    </div>
  )
}

/**
 * One tile's button. A photo without a local address shows an icon instead. The button is disabled
 * for a placeholder and, where `albumPlaceholder` is undefined, while the photo is being sent.
 */
function Photo({
  photo: { attachment, albumPlaceholder, status },
  label,
}: {
  photo: AlbumItem
  label: string
}) {
  const uri = attachment?.localUri
  return (
    <button
      type="button"
      tabIndex={-1}
      aria-label={label}
      disabled={albumPlaceholder ?? status === 'sending'}
    >
      {uri ? <SteadyImage src={uri} /> : <Icon icon={imageOutline} size={24} />}
    </button>
  )
}

const share = (fraction: number) => `${fraction * 100}%`

/**
 * The order is the rule: `summary` takes the first status listed here that some loaded photo has.
 * An album with `read`, `delivered` and `sent` photos therefore shows `sent`.
 */
const worstFirst: readonly MessageStatus[] = ['failed', 'sending', 'sent', 'delivered', 'read']

/** The time of the last photo, and what became of the one that fared worst. */
function summary(album: readonly AlbumItem[]): Message {
  // Placeholders have no say in the status; if there is nothing else, it becomes `sent`.
  const loaded = album.filter(({ albumPlaceholder }) => !albumPlaceholder)
  const status = worstFirst.find((one) => loaded.some((photo) => photo.status === one)) ?? 'sent'
  // The spread makes a copy, so the last photo itself stays unchanged. Clearing `editedAt` keeps
  // the edited mark off the album. The album must not be empty, or the copy has no time to show.
  return { ...album.at(-1)!, editedAt: undefined, status }
}
