/*
 * Plays a leased film in the shared viewer frame, together with a separate soundtrack if the lease
 * names one. The player is mounted once the lease is there; until then the waiting or retry view
 * stands in its place. Playback follows visible, so the film stops as soon as the viewer is told
 * to hide, while the frame may still be fading.
 */
import { useEffect, useRef, useState } from 'react'

import { sound } from '../sound.ts'
import { messageActions, type MessageActions } from './ImageViewer.tsx'
import { useLease, type MediaLease, type TakeMedia } from './lease.ts'
import { MediaViewerShell, type Shown } from './MediaViewerShell.tsx'
import { Broken, Missing } from './Missing.tsx'
import { keepInStep } from './soundtrack.ts'
import { useSaving } from './useSaving.ts'
import css from './VideoViewer.module.css'

/**
 * Without a soundtrackUri no second player is made, and the film plays with whatever sound its own
 * file has.
 */
export type FilmLease = MediaLease & { soundtrackUri?: string | undefined }

type Props = Shown &
  MessageActions & {
    messageId: string
    canDelete: boolean
    onLoadVideo: TakeMedia<FilmLease>
  }

/** A film with its sound. */
export function VideoViewer({ messageId, canDelete, onLoadVideo, ...rest }: Props) {
  const { visible, onClose, onGone, ...actions } = rest
  const { lease, failed, retry } = useLease(messageId, onLoadVideo)
  // Until the lease arrives this is undefined, which leaves the save entry disabled.
  const saving = useSaving(lease?.uri)
  return (
    <MediaViewerShell
      visible={visible}
      onClose={onClose}
      onGone={onGone}
      title="Видео"
      identity={messageId}
      actions={[saving.action, ...messageActions({ id: messageId, canDelete }, actions)]}
      error={saving.error}
      notice={saving.notice}
    >
      {lease ? (
        <Film uri={lease.uri} soundtrackUri={lease.soundtrackUri} plays={visible} />
      ) : (
        <Missing failed={failed} label="Не удалось загрузить видео. Повторить" retry={retry} />
      )}
    </MediaViewerShell>
  )
}

type FilmProps = { uri: string; soundtrackUri: string | undefined; plays: boolean }

function Film({ uri, soundtrackUri, plays }: FilmProps) {
  const film = useRef<HTMLVideoElement>(null)
  const [isBroken, setIsBroken] = useState(false)

  // Runs anew when the film should start or stop, or when its soundtrack changes. All it sets up
  // is undone by the returned function.
  useEffect(() => {
    if (!plays) return undefined
    const element = film.current!
    const listening = new AbortController()
    const { signal } = listening
    // What sound.take returned on the latest play; it is called when the film pauses and again at
    // the end.
    let silent: (() => void) | undefined
    // Attached before play() is called below, so the first start is heard too. The callback lets
    // the shared sound pause this film.
    element.addEventListener('play', () => (silent = sound.take(() => element.pause())), { signal })
    element.addEventListener('pause', () => silent?.(), { signal })
    const letGo = soundtrackUri ? keepInStep(element, new Audio(soundtrackUri)) : undefined
    // A browser may refuse to start a film unasked. The rejection is swallowed, since it can still
    // be started by hand.
    void element.play().catch(() => {}) // its own controls are there
    return () => {
      // With the listeners gone, the pause below no longer reaches the handler that calls silent,
      // so silent is called by hand at the end.
      listening.abort()
      letGo?.()
      element.pause()
      silent?.()
    }
  }, [plays, soundtrackUri])

  if (isBroken) return <Broken label="Видео недоступно" />
  return (
    <video
      ref={film}
      className={css.film}
      src={uri}
      controls
      controlsList="nofullscreen nodownload noremoteplayback"
      disablePictureInPicture
      playsInline
      data-autofocus
      onError={() => setIsBroken(true)}
      onLoadedMetadata={({ currentTarget: { videoWidth, videoHeight, style } }) => {
        // A film of 1920 by 1080 sets the ratio to "1920 / 1080" for the stylesheet.
        if (videoWidth) style.setProperty('--ratio', `${videoWidth} / ${videoHeight}`)
        else setIsBroken(true) // sound without a picture: this computer can't read it
      }}
    />
  )
}
