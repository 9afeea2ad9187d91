import { useEffect, useRef, useState, type CSSProperties, type ReactNode } from 'react'

import { getCallVideoStream } from '../../media/streams.ts'
import css from './CallVideoStage.module.css'
import { watchDarkness } from './darkness.ts'

type Props = {
  streamURL: string | null | undefined
  mirror?: boolean
  objectFit?: CSSProperties['objectFit']
  zOrder?: number
  style?: CSSProperties
  /** Stands in their place while there is nothing to see: before the first picture, and while the camera is off. */
  unseen?: ReactNode
}

/** Shows one person. The sound comes from elsewhere, so that it goes on without a picture. */
export function CallVideoSurface({
  streamURL,
  mirror = false,
  objectFit = 'cover',
  zOrder = 0,
  style,
  unseen,
}: Props) {
  const video = useRef<HTMLVideoElement>(null)
  const [isDark, setIsDark] = useState(true)
  const canBeUnseen = !!unseen
  useEffect(() => {
    const element = video.current!
    const stream = getCallVideoStream(streamURL)
    if (!stream) return undefined
    element.srcObject = stream
    element.play().catch(() => {}) // the page may refuse; the next picture tries again
    return () => {
      element.pause()
      element.srcObject = null
    }
  }, [streamURL])

  useEffect(() => (canBeUnseen ? watchDarkness(video.current!, setIsDark) : undefined), [canBeUnseen])

  return (
    <div className={css.surface} style={{ ...style, zIndex: zOrder }}>
      <video
        ref={video}
        autoPlay
        playsInline
        muted
        className={mirror ? css.mirrored : css.picture}
        style={{ objectFit }}
      />
      {isDark && canBeUnseen && <div className={css.cover}>{unseen}</div>}
    </div>
  )
}
