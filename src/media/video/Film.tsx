import { play } from 'ionicons/icons'
import { useEffect, useRef, useState } from 'react'

import { Icon, Spinner } from '../../ui/index.ts'
import { capture, letGoOf, momentOfStill } from './capture.ts'
import css from './Film.module.css'
import { filmLength } from './lengths.ts'
import { SoundMark } from './SoundMark.tsx'

/** Without a single picture by then, nobody waits for it any longer. */
const PATIENCE_MS = 8_000

type Props = {
  /** It can be heard where it is opened. */
  audible: boolean
  durationMs: number | undefined
  /** Something else stands in its upper corner. */
  isForwarded: boolean
  uri: string | undefined
  /** What it showed the last time. */
  still: string | undefined
  onStill: (image: string) => void
  /** It has a player of its own. */
  isActive: boolean
  isPaused: boolean
}

/** A film among messages: it plays silently, over and over, and fills its frame. */
const Film = ({ uri, still, onStill, isActive, isPaused, ...about }: Props) => (
  <>
    {still && <img className={css.picture} src={still} alt="" draggable={false} />}
    {isActive && uri ? (
      <Player key={uri} uri={uri} hasStill={!!still} onStill={onStill} isPaused={isPaused} />
    ) : (
      !still && <Sign />
    )}
    <SoundMark
      audible={about.audible}
      time={filmLength(about.durationMs)}
      className={about.isForwarded ? css.below : css.mark}
    />
  </>
)
export default Film

const Sign = () => (
  <span className={css.sign}>
    <Icon icon={play} size={22} />
  </span>
)

function Player({
  uri,
  hasStill,
  onStill,
  isPaused,
}: Pick<Props, 'onStill' | 'isPaused'> & { uri: string; hasStill: boolean }) {
  const film = useRef<HTMLVideoElement>(null)
  const [state, setState] = useState<'coming' | 'shown' | 'stalled'>('coming')

  useEffect(() => {
    const element = film.current!
    element.src = uri
    return () => letGoOf(element)
  }, [uri])
  useEffect(() => {
    const element = film.current!
    if (isPaused) element.pause()
    else element.play().catch(() => {}) // its error event tells what matters
  }, [uri, isPaused])
  useEffect(() => {
    if (state !== 'coming') return undefined
    const late = setTimeout(() => setState('stalled'), PATIENCE_MS)
    return () => clearTimeout(late)
  }, [state])

  return (
    <>
      <video
        ref={film}
        className={state === 'shown' ? css.picture : css.hidden}
        crossOrigin="anonymous" // or its picture couldn't be read
        muted
        loop
        playsInline
        disablePictureInPicture
        disableRemotePlayback
        onLoadedData={() => setState('shown')}
        onError={() => setState('stalled')}
        onTimeUpdate={({ currentTarget }) => {
          if (hasStill || currentTarget.currentTime < momentOfStill(currentTarget.duration)) return
          const image = capture(currentTarget)
          if (image) onStill(image)
        }}
      />
      {!hasStill && state === 'coming' && (
        <span className={css.waiting}>
          <Spinner />
        </span>
      )}
      {!hasStill && state === 'stalled' && <Sign />}
    </>
  )
}
