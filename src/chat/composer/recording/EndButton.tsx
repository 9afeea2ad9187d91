/*
 * Picks the one button at the end of the composer: it sends or saves when the draft has text or
 * files, and records otherwise. The record button only turns pointer and keyboard events into
 * press, slide, release and tap. The recording store decides what they mean, and its phase and
 * lock come back as the button's look.
 */
import { checkmark, chevronUp, lockClosed, lockClosedOutline, mic, send, videocam } from 'ionicons/icons'
import { useRef, type KeyboardEvent, type PointerEvent } from 'react'

import { useTranslation } from '../../../i18n/index.ts'
import { HapticPressable, Icon, Spinner } from '../../../ui/index.ts'
import { useChat, useSlice } from '../../useChat.ts'
import { hasContent } from '../draft.ts'
import css from './EndButton.module.css'
import { isBusy } from './recording.ts'

/** Sends what the composer holds; while it holds nothing, it records. */
export function EndButton() {
  const { draft, recording } = useChat()
  const ready = useSlice(draft, hasContent)
  // A locked recording needs no finger on the button, so it doesn't keep the send button away.
  const isHeld = useSlice(recording, ({ phase, locked }) => isBusy(phase) && !locked) // whatever the other hand types
  // Swapping the buttons during a hold would unmount the one that captured the pointer, and its
  // release would be missed.
  return ready && !isHeld ? <SendButton /> : <RecordButton />
}

function SendButton() {
  const { t } = useTranslation()
  const { draft, submit } = useChat()
  const editing = useSlice(draft, (state) => !!state.editing)
  return (
    <HapticPressable
      className={css.send}
      aria-label={t(editing ? 'common.save' : 'chat.send')}
      onPointerDown={(event) => event.preventDefault()} // the field keeps the focus
      onPress={() => void submit()}
    >
      <Icon icon={editing ? checkmark : send} />
    </HapticPressable>
  )
}

function RecordButton() {
  const { t } = useTranslation()
  const { recording } = useChat()
  const { mode, phase, locked } = useSlice(recording, (state) => state)
  const start = useRef({ x: 0, y: 0 })
  const isHeld = isBusy(phase) && !locked
  // Between a press and the recording itself, and again while it is being finished, a spinner
  // stands around the icon.
  const isWaiting = phase === 'starting' || phase === 'finishing'
  const modes = { audio: ['chat.record', mic], video: ['videoNote.record', videocam] } as const
  // The lock comes before the mode: a locked recording has the same label and icon for audio and
  // video.
  const [label, icon] = locked ? (['videoNote.locked', lockClosed] as const) : modes[mode]

  function press(event: PointerEvent<HTMLButtonElement>) {
    event.preventDefault() // the field keeps the focus
    // Only the main button of a mouse records; a touch reports 0 as well.
    if (event.button !== 0) return
    // Slides are measured from here: a press at 300, 700 that moves to 280, 640 gives -20, -60,
    // where a negative y is upwards.
    start.current = { x: event.clientX, y: event.clientY }
    event.currentTarget.setPointerCapture(event.pointerId) // a hold may wander off the button
    recording.press()
  }

  /** The same by keyboard: the space bar is held, and an arrow locks. */
  function pressKey({ key, repeat }: KeyboardEvent) {
    // A key that is held down repeats, and each repeat would be another press.
    if (key === ' ' && !repeat) recording.press()
    // No distance can be measured on a keyboard, so the arrow reports an upward slide longer than
    // any threshold.
    if (key === 'ArrowUp') recording.slide(0, -Infinity)
  }

  // A cancelled pointer or a lost focus also ends the hold, but with takenAway, so that the
  // recording can tell it from a finger lifted on purpose.
  return (
    <span className={css.place}>
      {isHeld && mode === 'audio' && (
        <span className={css.guide} aria-hidden>
          <Icon icon={lockClosedOutline} />
          <Icon icon={chevronUp} size={16} />
        </span>
      )}
      <HapticPressable
        className={isHeld ? css.held : css.record}
        aria-label={t(label)}
        aria-description={t('videoNote.switchHint')}
        onPointerDown={press}
        onPointerMove={({ clientX, clientY }) =>
          recording.slide(clientX - start.current.x, clientY - start.current.y)
        }
        onPointerUp={() => recording.release()}
        onPointerCancel={() => recording.release({ takenAway: true })}
        onKeyDown={pressKey}
        onKeyUp={({ key }) => key === ' ' && recording.release()}
        onBlur={() => recording.release({ takenAway: true })}
        onPress={recording.tap}
      >
        <Icon icon={icon} className={isWaiting ? css.leaves : undefined} />
        {isWaiting && (
          <span className={css.ring}>
            <Spinner />
          </span>
        )}
      </HapticPressable>
    </span>
  )
}
