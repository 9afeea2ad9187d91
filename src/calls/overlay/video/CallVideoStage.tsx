import { videocamOff } from 'ionicons/icons'
import { useRef, useState, type MouseEvent } from 'react'

import { Avatar, hapticSelection, Icon } from '../../../ui/index.ts'
import css from './CallVideoStage.module.css'
import { CallVideoSurface } from './CallVideoSurface.tsx'

const DOUBLE_PRESS_MS = 320
const MOST_PICTURES = 4

type Props = {
  name: string
  status: string
  avatarUri: string | undefined
  cameraEnabled: boolean
  localStreamURL: string | null
  remoteStreamURLs: readonly string[]
}

export function CallVideoStage({
  name,
  status,
  avatarUri,
  cameraEnabled,
  localStreamURL,
  remoteStreamURLs,
}: Props) {
  const canSwap = cameraEnabled && !!localStreamURL
  const [wasSwapped, setSwapped] = useState(false)
  const swapped = wasSwapped && canSwap
  if (wasSwapped !== swapped) setSwapped(swapped)

  const pressedAt = useRef(-Infinity)
  function press({ timeStamp }: MouseEvent) {
    const isSecond = timeStamp - pressedAt.current <= DOUBLE_PRESS_MS
    pressedAt.current = isSecond ? -Infinity : timeStamp
    if (!isSecond || !canSwap) return
    hapticSelection()
    setSwapped(!swapped)
  }

  const others = remoteStreamURLs.slice(0, MOST_PICTURES)
  const pictures = swapped ? [localStreamURL] : others
  const small = swapped ? others[0] : localStreamURL
  const somebody = (
    <div className={css.nobody}>
      <Avatar size={112} label={name} uri={avatarUri} backgroundColor="var(--blue)" />
      <p>{name}</p>
    </div>
  )
  const off = (
    <span className={css.off}>
      <Icon icon={videocamOff} size={24} />
    </span>
  )
  return (
    <div className={css.stage} role="presentation" onClick={press}>
      {pictures.length ? (
        <div className={pictures.length > 1 ? css.tiles : css.whole}>
          {pictures.map((key) => (
            <CallVideoSurface
              key={key}
              streamURL={key}
              mirror={swapped}
              whenDark={!swapped && (pictures.length > 1 ? off : somebody)}
            />
          ))}
        </div>
      ) : (
        somebody
      )}
      <p className={css.pill}>{status}</p>
      {(!swapped || small) && (
        <div className={css.small}>
          <CallVideoSurface streamURL={small} mirror={!swapped} zOrder={1} />
          {!swapped && !cameraEnabled && off}
        </div>
      )}
    </div>
  )
}
