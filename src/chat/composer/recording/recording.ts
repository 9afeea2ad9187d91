// The round button while nothing is written: a press changes between voice and video note, holding it records, and
// sliding up locks the recording, so that the hand is free. What records in each mode is handed in.
import { createStore } from 'zustand/vanilla'

import type { Attachment } from '../../../messaging/index.ts'
import { errorText } from '../../../ui/errorText.ts'
import { hapticConfirm, hapticLongPress } from '../../../ui/index.ts'

const ARM_MS = 140
const LOCK_PX = 52
const CANCEL_PX = 70

export type RecordMode = 'audio' | 'video'

/**
 * - `arming`: pressed; let go now, it is a mere press
 * - `starting`: the device opens; let go now, nothing is recorded
 * - `finishing`: the file is made and sent
 */
export type Phase = 'idle' | 'arming' | 'starting' | 'recording' | 'finishing'

type State = {
  mode: RecordMode
  phase: Phase
  /** It goes on until somebody sends it or throws it away. */
  locked: boolean
  since: number
  /** How long it has become, once the device has stopped. Until it is sent it can still be thrown away. */
  lengthMs: number | null
}

const IDLE = { phase: 'idle', locked: false, since: 0, lengthMs: null } as const

/** The device is, or is about to be, open. */
export const isBusy = (phase: Phase) => phase === 'starting' || phase === 'recording'

/** One recording, as its recorder sees it. */
export type Session = {
  /** Aborted when nobody wants it any more: the device is let go, and what was recorded is gone. */
  signal: AbortSignal
  /** The recorder has stopped by itself. What it has is kept until somebody decides about it. */
  stopped(): void
  /** The recorder wants it to be sent, as if somebody had let go of the button. */
  finish(): void
}

export type Take = {
  /** Lets the device go and keeps what was recorded: such a recording waits, also when it could not be sent. */
  stop?(): void
  /** What is to be sent, or null when it is too short to be meant. */
  finish(): Promise<Attachment | null>
}

export type Recorder = {
  /** Asked before the button changes to this mode. Who refuses has said why. */
  allow?(isWanted: () => boolean): Promise<boolean>
  /** Resolves when it records, or with null when it may not and people know why. */
  start(session: Session): Promise<Take | null>
  /** What an alert says when a failure has no words of its own. */
  words(): { title: string; notStarted: string; notSent: string }
}

export type Recording = ReturnType<typeof createRecording>

export function createRecording({
  recorders,
  send,
  isFree,
  isInCall,
  now,
  showAlert,
}: {
  /** Each is loaded when it is needed for the first time. */
  recorders: Partial<Record<RecordMode, () => Promise<Recorder>>>
  send: (recorded: Attachment) => Promise<void>
  /** Nothing is written that the button would send, and no messages are being chosen. */
  isFree: () => boolean
  isInCall: () => boolean
  now: () => number
  showAlert: (title: string, message: string) => void
}) {
  const store = createStore<State>(() => ({ mode: 'audio', ...IDLE }))
  const state = store.getState
  let arming: ReturnType<typeof setTimeout> | undefined
  let session = new AbortController()
  let take: Take | null = null
  let isSwitching = false
  let recorded: Attachment | null = null
  let isDown = false
  /** The click that ends a hold is no press. */
  let wasHeld = false

  /** Back to where it began, whatever went on. */
  function cancel() {
    clearTimeout(arming)
    session.abort()
    take = recorded = null
    store.setState(IDLE)
  }

  async function start() {
    wasHeld = true
    const { mode } = state()
    const { signal } = (session = new AbortController())
    store.setState({ phase: 'starting' })
    let recorder: Recorder | undefined
    try {
      recorder = await recorders[mode]?.()
      if (signal.aborted) return
      const started = await recorder?.start({
        signal,
        stopped: () => !signal.aborted && stopped(),
        finish: () => !signal.aborted && void finish(),
      })
      if (signal.aborted) return
      if (!started) return cancel()
      take = started
      store.setState({ phase: 'recording', since: now() })
      hapticLongPress()
    } catch (error) {
      if (signal.aborted) return
      cancel()
      fail(error, recorder, 'notStarted')
    }
  }

  const stopped = () => store.setState(({ since, lengthMs }) => ({ lengthMs: lengthMs ?? now() - since }))

  async function finish() {
    if (state().phase !== 'recording' || !take) return
    const { mode } = state()
    const [taken, { signal }] = [take, session]
    stopped()
    store.setState({ phase: 'finishing' })
    try {
      recorded ??= await taken.finish()
      if (signal.aborted) return
      if (recorded) {
        hapticConfirm()
        await send(recorded)
      }
      if (!signal.aborted) cancel()
    } catch (error) {
      if (signal.aborted) return
      if (recorded && taken.stop) store.setState({ phase: 'recording', locked: true })
      else cancel()
      fail(error, await recorders[mode]?.(), 'notSent')
    }
  }

  function fail(error: unknown, recorder: Recorder | undefined, what: 'notStarted' | 'notSent') {
    const words = recorder?.words()
    if (words) showAlert(words.title, errorText(error, words[what]))
  }

  async function changeMode() {
    const mode = state().mode === 'audio' ? 'video' : 'audio'
    if (isSwitching || !recorders[mode]) return
    isSwitching = true
    const isWanted = () => state().phase === 'idle' && !isInCall()
    let recorder: Recorder | undefined
    try {
      recorder = mode === 'video' ? await recorders[mode]() : undefined
      const mayChange = (await recorder?.allow?.(isWanted)) ?? true
      if (mayChange && isWanted()) store.setState({ mode })
    } catch (error) {
      if (isWanted()) fail(error, recorder, 'notStarted')
    } finally {
      isSwitching = false
    }
  }

  return {
    store,
    cancel,
    finish,

    /** The button goes down. */
    press() {
      wasHeld = false
      if (state().phase !== 'idle' || isSwitching || isInCall() || !isFree()) return
      isDown = true
      store.setState({ phase: 'arming' })
      arming = setTimeout(() => void start(), ARM_MS)
    },

    /** The pointer has come this far from where it went down. */
    slide(right: number, down: number) {
      const { mode, phase, locked } = state()
      if (!isDown || locked || phase === 'idle' || phase === 'finishing') return
      if (mode === 'video' && right < -CANCEL_PX) cancel()
      else if (down <= -LOCK_PX) {
        store.setState({ locked: true })
        hapticConfirm()
      } else return
      wasHeld = true
    },

    /** `takenAway`: by the system. Nobody has decided to send anything then. */
    release({ takenAway = false } = {}) {
      const { phase, locked } = state()
      if (takenAway) wasHeld = false
      if (!isDown) return
      isDown = false
      if (locked || phase === 'finishing') return
      if (phase === 'recording' && !takenAway) void finish()
      else cancel()
    },

    /** A whole press, by pointer or key, while nothing is written. */
    tap() {
      const { phase } = state()
      if (wasHeld) wasHeld = false
      else if (phase === 'recording') void finish()
      else if (phase !== 'idle') return
      else if (isInCall()) showAlert('Идёт звонок', 'Завершите звонок, чтобы записать голосовое сообщение.')
      else void changeMode()
    },

    /** The chat leaves the screen, or a call begins: nobody is recorded any more, but what was said isn't lost. */
    interrupt() {
      const { phase, lengthMs } = state()
      if (phase === 'idle' || phase === 'finishing' || lengthMs !== null) return
      if (!take?.stop) return cancel()
      take.stop()
      stopped()
      store.setState({ locked: true })
    },
  }
}
