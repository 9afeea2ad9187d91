/*
 * Draws one emoji in a fixed square, as a picture that may move or as the font's own sign. Text
 * that isn't a single emoji goes straight to Sign. Picture looks up the artwork, plays its film
 * where there is one, and otherwise moves the square itself; a failed picture falls back to the
 * sign.
 */
import { memo, useEffect, useRef, useState } from 'react'

import { useReducedMotion } from '../../ui/index.ts'
import css from './AnimatedEmoji.module.css'
import { emojiKey, standaloneEmoji } from './keys.ts'
import { move } from './motions.ts'
import { useArtwork } from './useArtwork.ts'
import { useInView } from './useInView.ts'
import { usePlay } from './usePlay.ts'

type Props = {
  emoji: string
  /** Of its square, in px. */
  size: number
  /** Whether it may move now. Out of view it never does. */
  active: boolean
  /** Plays again whenever this changes. */
  playKey?: string
}

export const AnimatedEmoji = memo(function AnimatedEmoji(props: Props) {
  const { emoji, size } = props
  return (
    <span role="img" aria-label={emoji} className={css.emoji} style={{ width: size, height: size }}>
      {standaloneEmoji(emoji) ? <Picture {...props} /> : <Sign emoji={emoji} size={size} />}
    </span>
  )
})

/**
 * The sign is drawn smaller than its square: 31.2 px in a square of 40.
 */
const Sign = ({ emoji, size }: Pick<Props, 'emoji' | 'size'>) => (
  <span className={css.sign} style={{ fontSize: 0.78 * size, lineHeight: `${size}px` }}>
    {emoji}
  </span>
)

function Picture({ emoji, size, active, playKey = '' }: Props) {
  const square = useRef<HTMLSpanElement>(null)
  const isSeen = useInView(square)
  const isStill = useReducedMotion()
  const moves = active && isSeen && !isStill
  // Names one play. A new emoji or playKey changes it, which starts the film or motion over and
  // lets a failed picture be tried again.
  const play = `${emojiKey(emoji)}:${playKey}`

  // A failure holds for one play.
  const [failed, setFailed] = useState<string>()
  // Null while the artwork is still unknown, undefined when there is none. Null draws an empty
  // square, so the font's sign doesn't flash up before the picture.
  const found = useArtwork(emoji)
  const artwork = failed === play ? undefined : found
  const [shown, setShown] = useState<string>()

  // Undefined until the film has arrived, and the still picture stands in its place until then.
  const film = usePlay(moves ? artwork?.moving : undefined, { play, onError: () => setFailed(play) })
  // The square is moved only for a sign or for a still picture that has loaded. Artwork with a
  // film is never ready in this sense, or it would move twice over.
  const isReady = artwork === undefined || (artwork !== null && !artwork.moving && shown === artwork.still)
  const motion = artwork?.motion ?? 'sway'
  useEffect(() => {
    if (!moves || !isReady) return undefined
    const moving = move(square.current!, motion)
    return () => moving.cancel()
  }, [moves, isReady, motion, play])

  return (
    <span ref={square} className={css.square}>
      {artwork && (
        <img
          src={film ?? artwork.still}
          alt=""
          loading="lazy"
          draggable={false}
          className={artwork.moving ? css.film : css.still}
          onLoad={() => setShown(artwork.still)}
          onError={() => setFailed(play)}
        />
      )}
      {artwork === undefined && <Sign emoji={emoji} size={size} />}
    </span>
  )
}
