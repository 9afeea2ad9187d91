/*
 * Draws the sticker of a message in a frame whose size comes from the stated width and height, so
 * the chat doesn't shift when the file arrives. With an address it shows the picture, while a file
 * is still to come a spinner, and otherwise a short text. To hold a sticker still, the loaded
 * picture is hidden and copied once onto a canvas.
 */
import { useLayoutEffect, useRef, useState, type RefObject } from 'react'

import { useTranslation } from '../../i18n/index.ts'
import type { Attachment } from '../../messaging/index.ts'
import { Spinner } from '../../ui/index.ts'
import css from './ChatSticker.module.css'
import { stickerFrame } from './frame.ts'

type Props = {
  attachment: Pick<Attachment, 'localUri' | 'encryptedPath' | 'isBroken' | 'width' | 'height'>
  /** A browser moves only what is in view; while this is false, nothing moves at all. */
  moving: boolean
}

/** A sticker in a chat. It has its size before its file is here. */
export function ChatSticker({ attachment, moving }: Props) {
  const { t } = useTranslation()
  const { localUri: uri, encryptedPath, isBroken, width, height } = attachment
  // This and `failed` keep the address rather than a yes or no. When the address changes, the old
  // answer no longer matches and the new file gets its own try.
  const [loaded, setLoaded] = useState<string>()
  const [failed, setFailed] = useState<string>()
  const picture = useRef<HTMLImageElement>(null)
  // There is something to fetch and it isn't known to be broken. With neither an address nor a
  // path, the sticker counts as unavailable at once.
  const waits = !uri && !!encryptedPath && !isBroken

  return (
    <div
      className={waits ? css.waiting : css.sticker}
      style={stickerFrame(width, height)}
      role="img"
      aria-label={t('stickers.message')}
    >
      {uri && uri !== failed ? (
        <>
          <img
            ref={picture}
            src={uri}
            alt=""
            draggable={false}
            className={moving ? undefined : css.hidden}
            onLoad={() => setLoaded(uri)}
            onError={() => setFailed(uri)}
          />
          {!moving && loaded === uri && <Still key={uri} of={picture} />}
        </>
      ) : waits ? (
        <Spinner />
      ) : (
        <span>{t('stickers.unavailable')}</span>
      )}
    </div>
  )
}

/** The first picture of one that moves. */
function Still({ of }: { of: RefObject<HTMLImageElement | null> }) {
  const canvas = useRef<HTMLCanvasElement>(null)
  useLayoutEffect(() => {
    // Set by now: this component is mounted only after the picture has fired its load event, and
    // the picture stays in the page, hidden.
    const picture = of.current!
    canvas.current!.width = picture.naturalWidth
    canvas.current!.height = picture.naturalHeight
    // Drawing an animated picture onto a canvas takes its still frame and not the one on show. The
    // size is set first, since setting it clears the canvas.
    canvas.current!.getContext('2d')!.drawImage(picture, 0, 0)
  }, [of])
  return <canvas ref={canvas} />
}
