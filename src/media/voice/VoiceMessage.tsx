/*
 * Draws one voice message as a button, a row of bars that doubles as a slider, and a line with
 * time and label. All messages share one playback store, and each picks out of it only what
 * concerns its own id; for any other id it shows a still message at zero. Presses go to the
 * playback's toggle. Drags and arrow keys go through hold first and then drag, since drag does
 * nothing without a hold.
 */
import { hourglassOutline, pause, play, refresh } from 'ionicons/icons'
import { useRef, type KeyboardEvent, type PointerEvent } from 'react'
import { useStore } from 'zustand'

import { useTranslation } from '../../i18n/index.ts'
import { HapticPressable, Icon } from '../../ui/index.ts'
import type { VoicePlayback } from './playback.ts'
import css from './VoiceMessage.module.css'
import { voiceTime } from './voiceTime.ts'

/** The same for every message: they stand for speech, they don't measure it. */
const BARS = [
  8, 14, 22, 11, 17, 30, 15, 9, 24, 19, 34, 12, 27, 16, 9, 22, 29, 13, 19, 10, 31, 17, 24, 11, 20, 28, 15, 8,
  18, 25, 12, 21,
]
/**
 * A twentieth of the message for one key press.
 */
const STEP = 0.05
const icons = { loading: hourglassOutline, failed: refresh, playing: pause, still: play }

type Props = {
  playback: VoicePlayback
  id: string
  durationMs: number | undefined
  /** There is a file, here or at the service. */
  available: boolean
  disabled: boolean
}

export function VoiceMessage({ playback, id, durationMs = 0, available, disabled }: Props) {
  const { t } = useTranslation()
  // Loading is asked before playing, because both are true while a file that was asked to play is
  // still on its way.
  const state = useStore(playback.store, (now) => {
    if (now.id !== id) return 'still'
    return now.loading ? 'loading' : now.failed ? 'failed' : now.playing ? 'playing' : 'still'
  })
  const sounds = useStore(playback.store, (now) => now.id === id && now.playing)
  // Shows the position once there is one, and the whole length at position 0. A length the file
  // itself has given goes before the one in the message, which comes in milliseconds and is
  // divided to match.
  const time = useStore(playback.store, (now) => {
    const length = now.lengths.get(id) ?? durationMs / 1000
    return voiceTime((now.id === id && now.position) || length)
  })
  return (
    <span className={css.voice}>
      <HapticPressable
        className={css.button}
        data-control
        hapticFeedback={false}
        disabled={disabled}
        aria-label={t(sounds ? 'messageKinds.pauseVoice' : 'messageKinds.playVoice')}
        onPress={() => playback.toggle(id)}
      >
        <Icon icon={icons[state]} />
      </HapticPressable>
      <Bars playback={playback} id={id} disabled={disabled} />
      <span className={css.line}>
        <b>{time}</b>
        <span>{t(available && state !== 'failed' ? 'messageKinds.voice' : 'messageKinds.unavailable')}</span>
      </span>
    </span>
  )
}

function Bars({ playback, id, disabled }: Pick<Props, 'playback' | 'id' | 'disabled'>) {
  const { t } = useTranslation()
  // Whole percents, so the bars are drawn anew at most once for each percent and not for every
  // position. Until a duration is known it stays 0 and nothing is divided by zero.
  const progress = useStore(playback.store, (now) => {
    const part = now.id === id && now.duration > 0 ? now.position / now.duration : 0
    return Math.round(Math.min(1, part) * 100)
  })
  // The last fraction of a running drag; undefined means that nobody drags.
  const last = useRef<number>(undefined)

  function move({ currentTarget, clientX }: PointerEvent, letGo = false) {
    // A pointer that merely passes over the bars moves nothing.
    if (last.current === undefined) return
    const { left, width } = currentTarget.getBoundingClientRect()
    last.current = (clientX - left) / width
    playback.drag(id, last.current, { letGo })
    if (letGo) last.current = undefined
  }

  function press(event: PointerEvent) {
    // Only the main button drags, and only if the playback accepts the hold; after a refusal
    // nothing is captured.
    if (event.button !== 0 || disabled || !playback.hold(id)) return
    event.preventDefault() // nothing is marked, and the field keeps the focus
    // Moves and the release still arrive here when the pointer leaves the bars.
    event.currentTarget.setPointerCapture(event.pointerId)
    // Any number opens the guard in move, which at once replaces it with the place of the pointer.
    last.current = progress / 100
    move(event)
  }

  /** Taken away by the system, a drag ends where it was seen last. */
  function lose() {
    if (last.current !== undefined) playback.drag(id, last.current, { letGo: true })
    last.current = undefined
  }

  // A key press is a whole drag in one go: at 40 percent, ArrowRight holds and lets go at 0.45.
  // Steps past either end are cut off by drag.
  function step(event: KeyboardEvent) {
    const way = { ArrowRight: 1, ArrowUp: 1, ArrowLeft: -1, ArrowDown: -1 }[event.key]
    if (!way || disabled) return
    event.preventDefault()
    const from = progress / 100
    if (playback.hold(id)) playback.drag(id, from + way * STEP, { letGo: true })
  }

  return (
    <span
      className={css.bars}
      data-control
      role="slider"
      tabIndex={-1}
      aria-label={t('messageKinds.voice')}
      aria-valuemin={0}
      aria-valuemax={100}
      aria-valuenow={progress}
      aria-disabled={disabled}
      onPointerDown={press}
      onPointerMove={(event) => move(event)}
      onPointerUp={(event) => move(event, true)}
      onPointerCancel={lose}
      onKeyDown={step}
    >
      {BARS.map((height, index) => (
        <i
          key={index}
          style={{ height }}
          className={((index + 1) / BARS.length) * 100 <= progress ? css.played : undefined}
        />
      ))}
    </span>
  )
}
