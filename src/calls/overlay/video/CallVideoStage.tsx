/*
 * Lays out a video call: one large area, a small picture above it and the status. Usually the
 * others fill the large area and the own camera is the small picture; a double press exchanges
 * them. Without remote streams a portrait stands in the large area.
 */
import { videocamOff } from 'ionicons/icons'
import { useRef, useState, type MouseEvent } from 'react'

import { Avatar, hapticSelection, Icon } from '../../../ui/index.ts'
import css from './CallVideoStage.module.css'
import { CallVideoSurface } from './CallVideoSurface.tsx'

const DOUBLE_PRESS_MS = 320
const MOST_PICTURES = 4

type Somebody = { name: string; avatarUri: string | undefined }

type Props = Somebody & {
  status: string
  cameraEnabled: boolean
  localStreamURL: string | null
  remoteStreams: readonly (Somebody & { streamURL: string })[]
}

export function CallVideoStage({
  name,
  status,
  avatarUri,
  cameraEnabled,
  localStreamURL,
  remoteStreams,
}: Props) {
  const canSwap = cameraEnabled && !!localStreamURL
  const [wasSwapped, setSwapped] = useState(false)
  // Once the own camera is off or has no stream, the swap ends in this very render. Storing that
  // right away keeps the swap from coming back when the camera is switched on again.
  const swapped = wasSwapped && canSwap
  if (wasSwapped !== swapped) setSwapped(swapped)

  const pressedAt = useRef(-Infinity)
  function press({ timeStamp }: MouseEvent) {
    const isSecond = timeStamp - pressedAt.current <= DOUBLE_PRESS_MS
    // A second press clears the time, so a third one starts a new pair: of presses at 1000, 1300
    // and 1500 ms, the second swaps (300 is within 320) and the third counts as a first.
    pressedAt.current = isSecond ? -Infinity : timeStamp
    if (!isSecond || !canSwap) return
    hapticSelection()
    setSwapped(!swapped)
  }

  const others = remoteStreams.slice(0, MOST_PICTURES)
  // Swapped and with nobody else there, this is undefined and the small box is left out.
  // Unswapped, the box stays even without a stream, to hold the camera-off sign.
  const small = swapped ? others[0]?.streamURL : localStreamURL
  return (
    <div className={css.stage} role="presentation" onClick={press}>
      {swapped ? (
        <div className={css.whole}>
          <CallVideoSurface streamURL={localStreamURL} mirror />
        </div>
      ) : others.length ? (
        <div className={others.length > 1 ? css.tiles : css.whole}>
          {others.map(({ streamURL, ...person }) => (
            <CallVideoSurface key={streamURL} streamURL={streamURL} unseen={<Portrait {...person} />} />
          ))}
        </div>
      ) : (
        <Portrait name={name} avatarUri={avatarUri} />
      )}
      <p className={css.pill}>{status}</p>
      {(!swapped || small) && (
        <div className={css.small}>
          <CallVideoSurface streamURL={small} mirror={!swapped} zOrder={1} />
          {!swapped && !cameraEnabled && (
            <span className={css.off}>
              <Icon icon={videocamOff} size={24} />
            </span>
          )}
        </div>
      )}
    </div>
  )
}

function Portrait({ name, avatarUri }: Somebody) {
  return (
    <div className={css.portrait}>
      <Avatar size={112} label={name} uri={avatarUri} backgroundColor="var(--blue)" />
      <p>{name}</p>
    </div>
  )
}
