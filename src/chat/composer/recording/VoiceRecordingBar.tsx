/*
 * Draws the bar for a voice recording in progress: a discard button, the elapsed time, a row of
 * bars, and either a send button or the hint for locking. Everything shown comes from the
 * recording store through useSlice; the only state kept here is the clock tick in Length. The
 * buttons call the store's cancel and finish, and the whole bar goes away as soon as the phase
 * leaves 'recording', so also while the file is being sent.
 */
import { send, trashOutline } from 'ionicons/icons'
import { useEffect, useState, type CSSProperties } from 'react'

import { IconButton } from '../../../ui/index.ts'
import { useChat, useSlice } from '../../useChat.ts'
import css from './VoiceRecordingBar.module.css'

const TICK_MS = 100
const BARS = [9, 15, 22, 11, 27, 17, 31, 14, 24, 19, 33, 12, 29, 18, 25, 10, 22, 30, 16, 28, 13, 24, 18, 32]

/** Stands above the text while speech is recorded. */
export function VoiceRecordingBar() {
  const { recording } = useChat()
  const isShown = useSlice(recording, ({ mode, phase }) => mode === 'audio' && phase === 'recording')
  return isShown && <Bar />
}

function Bar() {
  const { recording } = useChat()
  const locked = useSlice(recording, (state) => state.locked)
  // A length is set once the device has stopped, while the phase can still be 'recording': the bar
  // then stays, waiting to be sent or discarded.
  const isStill = useSlice(recording, (state) => state.lengthMs !== null)
  return (
    <div className={css.bar}>
      <IconButton
        icon={trashOutline}
        label="Отменить запись"
        className={css.discard}
        onPress={recording.cancel}
      />
      <Length />
      <span className={isStill ? css.still : css.wave} aria-hidden>
        {BARS.map((height, index) => (
          <i key={index} style={{ height, '--index': index } as CSSProperties} />
        ))}
      </span>
      {locked ? (
        <IconButton
          icon={send}
          iconSize={17}
          label="Отправить голосовое сообщение"
          className={css.send}
          onPress={() => void recording.finish()}
        />
      ) : (
        'Вверх — закрепить'
      )}
    </div>
  )
}

function Length() {
  const { recording } = useChat()
  const { since, lengthMs } = useSlice(recording, (state) => state)
  const [now, setNow] = useState(Date.now)
  useEffect(() => {
    const clock = setInterval(() => setNow(Date.now()), TICK_MS)
    return () => clearInterval(clock)
  }, [])
  // A fixed length wins over the running clock, so the time stands still after a stop. The lower
  // bound of 0 covers a `since` that is ahead of the last tick. For example 65,400 ms gives 65
  // seconds, shown as 1:05.
  const seconds = Math.floor(Math.max(0, lengthMs ?? now - since) / 1000)
  return (
    <time className={css.length}>
      {Math.floor(seconds / 60)}:{String(seconds % 60).padStart(2, '0')}
    </time>
  )
}
