/*
 * Draws the recorder for a video note: the camera picture in a circle with the time over it, and
 * below it the discard button, a hint, and a lock icon or a send button. Phase, lock and length
 * come from the recording store, while the picture comes from the separate camera store, which the
 * recorder fills. A spinner covers the picture whenever the phase isn't 'recording', that is,
 * while the device opens and while the note is made and sent.
 */
import { lockClosedOutline, send, trashOutline } from 'ionicons/icons'
import { useEffect, useLayoutEffect, useRef, useState } from 'react'

import { useTranslation } from '../../../../i18n/index.ts'
import { videoNoteTime } from '../../../../media/video/lengths.ts'
import { VIDEO_NOTE_MAX_DURATION_MS } from '../../../../messaging/index.ts'
import { Icon, IconButton, Spinner } from '../../../../ui/index.ts'
import { useChat, useSlice } from '../../../useChat.ts'
import css from './VideoNoteRecorder.module.css'

const TICK_MS = 200

/**
 * It has to stay the default export, because NoteRecording loads it through lazy().
 */
export default function VideoNoteRecorder() {
  const { t } = useTranslation()
  const { recording } = useChat()
  const locked = useSlice(recording, (state) => state.locked)
  const isRunning = useSlice(recording, ({ phase }) => phase === 'recording')
  return (
    <section className={css.recorder} aria-label={t('videoNote.message')}>
      <div className={css.circle}>
        <Picture />
        {!isRunning && (
          <span className={css.dim}>
            <Spinner size={28} />
          </span>
        )}
        <Length isRunning={isRunning} />
      </div>
      <div className={css.bar}>
        <IconButton
          icon={trashOutline}
          label={t('videoNote.cancel')}
          className={css.discard}
          onPress={recording.cancel}
        />
        <p>{t(locked ? 'videoNote.locked' : 'videoNote.gesture')}</p>
        {locked ? (
          <IconButton
            icon={send}
            iconSize={17}
            label={t('videoNote.send')}
            className={css.send}
            onPress={() => void recording.finish()}
          />
        ) : (
          <Icon icon={lockClosedOutline} className={css.lock} />
        )}
      </div>
    </section>
  )
}

/** The camera's own element moves in; a list that is built anew doesn't interrupt it. */
function Picture() {
  const { camera } = useChat()
  const picture = useSlice(camera, (state) => state.picture)
  const place = useRef<HTMLSpanElement>(null)
  // The video element is made elsewhere and isn't rendered by React, so it is put into the empty
  // span by hand. A layout effect does this before the browser paints, so no frame shows the new
  // state without its picture.
  useLayoutEffect(() => {
    if (!picture) return
    place.current!.replaceChildren(picture)
    void picture.play().catch(() => {}) // it pauses when it moves
  }, [picture])
  return <span ref={place} className={css.picture} />
}

function Length({ isRunning }: { isRunning: boolean }) {
  const { recording } = useChat()
  const { since, lengthMs } = useSlice(recording, (state) => state)
  const [now, setNow] = useState(Date.now)
  useEffect(() => {
    const clock = setInterval(() => setNow(Date.now()), TICK_MS)
    return () => clearInterval(clock)
  }, [])
  // While the device opens, `since` is still 0 and now - since would be the whole time since 1970,
  // hence 0 until it runs. While finishing, lengthMs is already set and keeps the final time on
  // screen. The display is capped at the maximum, since a tick may come after it.
  const ms = lengthMs ?? (isRunning ? Math.max(0, now - since) : 0)
  return (
    <time className={css.length}>
      {videoNoteTime(Math.min(ms, VIDEO_NOTE_MAX_DURATION_MS))} / {videoNoteTime(VIDEO_NOTE_MAX_DURATION_MS)}
    </time>
  )
}
