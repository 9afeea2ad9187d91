/*
 * Draws one video note as a button, from its attachment, its still and the state of the shared
 * player. Only the note whose id the player holds takes in the player's video element; the others
 * show a still, a sign or a spinner. While it sounds, a child component follows the position and
 * shows the remaining time.
 */
import { play, warningOutline } from 'ionicons/icons'
import { useLayoutEffect, useRef } from 'react'
import { useStore } from 'zustand'

import type { Voice } from '../../../i18n/index.ts'
import type { Attachment } from '../../../messaging/index.ts'
import { Icon, Spinner } from '../../../ui/index.ts'
import { videoNoteTime } from '../lengths.ts'
import { SoundMark } from '../SoundMark.tsx'
import type { NotePlayer } from './player.ts'
import css from './VideoNote.module.css'

type Props = {
  id: string
  attachment: Attachment
  still: string | undefined
  player: NotePlayer
  t: Voice['t']
}

/** The round picture of a video note. It grows while it can be heard. */
export default function VideoNote({
  id,
  attachment: { localUri, encryptedPath, durationMs, isBroken: isLost },
  still,
  player,
  t,
}: Props) {
  // Each selector gives a plain value about this note, so changes that concern another note, or
  // only the position, don't render it again.
  const isHere = useStore(player.store, (state) => state.id === id)
  const sounds = useStore(player.store, (state) => state.id === id && state.sounds)
  const isPaused = useStore(player.store, (state) => state.id === id && state.isPaused)
  const isShown = useStore(player.store, (state) => state.id === id && state.isShown)
  const isBroken = useStore(player.store, ({ broken }) => (localUri ? broken.has(localUri) : !!isLost))
  // With the player, it waits for the first visible picture; without it, for a file that so far
  // has only an encrypted path.
  const isComing = isHere ? !isShown : !localUri && !!encryptedPath
  // Broken comes before paused, and the last case is a note with nothing to show and nothing on
  // its way.
  const sign = isBroken ? warningOutline : sounds && isPaused ? play : !still && !isShown && !isComing && play
  return (
    <button
      type="button"
      tabIndex={-1}
      className={sounds ? css.loud : css.note}
      aria-label={t(sounds && !isPaused ? 'videoNote.pause' : 'videoNote.play')}
      aria-description={t('videoNote.actions')}
    >
      {isHere && <Picture player={player} />}
      {still && !isShown && <img className={css.picture} src={still} alt="" draggable={false} />}
      {!still && isComing && !isBroken && <Spinner size={24} />}
      {sign && (
        <span className={css.sign}>
          <Icon icon={sign} size={24} />
        </span>
      )}
      {sounds ? (
        <Sounding player={player} durationMs={durationMs} />
      ) : (
        <SoundMark audible={false} time={videoNoteTime(durationMs)} className={css.mark} />
      )}
    </button>
  )
}

/** The player's own element moves in. */
function Picture({ player: { picture } }: Pick<Props, 'player'>) {
  const place = useRef<HTMLSpanElement>(null)
  // Appending an element that is already in the document moves it. A layout effect does so before
  // the browser paints, so no empty circle flashes up.
  useLayoutEffect(() => place.current!.append(picture), [picture])
  return <span ref={place} className={css.place} />
}

/** What is left of it. */
function Sounding({ player, durationMs }: Pick<Props, 'player'> & { durationMs: number | undefined }) {
  const position = useStore(player.store, ({ positionMs }) => positionMs)
  // A missing or zero length falls back to what the element knows. Before its metadata that is
  // NaN, and the final 1 keeps the division below from failing.
  const whole = durationMs || player.picture.duration * 1000 || 1
  return (
    <>
      <SoundMark audible time={videoNoteTime(whole - position)} className={css.mark} />
      <i className={css.progress}>
        <i style={{ scale: `${Math.min(1, position / whole)} 1` }} />
      </i>
    </>
  )
}
