/*
 * Runs the recording state machine through short scripts, with fake timers and fake recorders in
 * place of devices. Each script is a list of gestures and waiting times in milliseconds; `run`
 * plays it and returns what happened, in order, along with the final state as a string. The first
 * table covers voice, the second the cases where video behaves differently, mainly because its
 * take has no `stop`.
 */
import { beforeEach, expect, test, vi } from 'vitest'

import type { Attachment } from '../../../messaging/index.ts'
import { createRecording, type RecordMode } from './recording.ts'

// The fake clock also drives Date.now, which is handed in as `now`, so lengths follow the scripted
// time.
beforeEach(() => void vi.useFakeTimers())

const recorded = { id: '1', kind: 'audio', mimeType: 'audio/webm' } as Attachment

/** A recorder whose device takes 50 ms to open. */
function setUp() {
  // One log for device, sending and alerts, so that the tests also check their order: 'let go'
  // after 'sent' shows that the device session ends only once sending is done.
  const said: string[] = []
  let refusesToSend = false
  let isInCall = false
  let fillUp = () => {}
  const recorder = (mode: RecordMode) => async () => ({
    words: () => ({ title: mode, notStarted: 'not started', notSent: 'not sent' }),
    async start({ signal, stopped }: { signal: AbortSignal; stopped: () => void }) {
      signal.addEventListener('abort', () => said.push('let go'))
      await new Promise((resolve) => setTimeout(resolve, 50))
      // Let go during the 50 ms of opening, it never says 'records'.
      if (signal.aborted) return null
      fillUp = stopped
      said.push('records')
      // Only the voice take can stop and keep what it has. That decides whether leaving the chat
      // or a failed sending keeps the recording or throws it away.
      return { finish: async () => recorded, ...(mode === 'audio' && { stop: () => said.push('stops') }) }
    },
  })
  const recording = createRecording({
    recorders: { audio: recorder('audio'), video: recorder('video') },
    async send() {
      if (refusesToSend) throw new Error('no room')
      said.push('sent')
    },
    isFree: () => true,
    isInCall: () => isInCall,
    now: Date.now,
    showAlert: (title, text) => said.push(`${title}: ${text}`),
  })
  const steps = {
    press: recording.press,
    /** As a browser tells it: the click comes with every release. */
    'let go': () => {
      // The order matters: release comes first and decides about the recording, then the click
      // must be swallowed after a hold. Were it not, the click could change the mode or send a
      // recording that had just been locked.
      recording.release()
      recording.tap()
    },
    'taken away': () => recording.release({ takenAway: true }),
    // Exactly the locking distance, which counts because the comparison includes it.
    up: () => recording.slide(0, -52),
    // One pixel beyond the 70 that cancel a video note, where the comparison is strict. In audio
    // mode the same slide does nothing.
    left: () => recording.slide(-71, 0),
    full: () => fillUp(),
    discard: recording.cancel,
    send: () => void recording.finish(),
    leave: recording.interrupt,
    refuse: () => void (refusesToSend = true),
    accept: () => void (refusesToSend = false),
    call: () => void (isInCall = true),
  }
  // Numbers advance the fake clock, other words are looked up in `steps`. An unknown word throws,
  // so a misspelt step fails its test.
  async function run(script: string) {
    for (const step of script.split(', '))
      if (/^\d+$/.test(step)) await vi.advanceTimersByTimeAsync(Number(step))
      else steps[step as keyof typeof steps]()
    // Lets promises that are already settled run on, so that a sending begun by the last step is
    // over before the state is read.
    await vi.advanceTimersByTimeAsync(0)
    const { mode, phase, locked, lengthMs } = recording.store.getState()
    const state = [mode, phase, locked && 'locked', lengthMs !== null && 'stopped'].filter(Boolean).join(' ')
    // The log is emptied as it is returned, so a second run on the same set-up reports only its
    // own events.
    return { said: said.splice(0), state }
  }
  return run
}

// The timings follow from 140 ms of arming plus 50 ms of opening: recording begins at 190. So 100
// is a mere press, 160 lets go while the device opens, and 200 already records.
test.each<[script: string, said: string[], state: string]>([
  ['press, 100, let go', [], 'video idle'],
  ['press, 100, let go, press, 100, let go', [], 'audio idle'],
  ['press, 160, let go, 100', ['let go'], 'audio idle'],
  ['press, 200', ['records'], 'audio recording'],
  ['press, 900, let go', ['records', 'sent', 'let go'], 'audio idle'],
  ['press, 900, taken away', ['records', 'let go'], 'audio idle'],
  ['press, 900, left', ['records'], 'audio recording'],
  ['press, 900, up, let go, 900', ['records'], 'audio recording locked'],
  ['press, 100, up, let go, 900', ['records'], 'audio recording locked'],
  ['press, 900, up, taken away, 900', ['records'], 'audio recording locked'],
  ['press, 900, up, let go, press, let go', ['records', 'sent', 'let go'], 'audio idle'],
  ['press, 900, up, let go, discard, press, 900', ['records', 'let go', 'records'], 'audio recording'],
  ['press, 900, full', ['records'], 'audio recording stopped'],
  ['press, 900, up, let go, leave', ['records', 'stops'], 'audio recording locked stopped'],
  ['press, 900, up, let go, leave, send', ['records', 'stops', 'sent', 'let go'], 'audio idle'],
  ['press, 160, leave, 100, let go', ['let go'], 'audio idle'],
  [
    'call, press, 900, let go',
    ['Идёт звонок: Завершите звонок, чтобы записать голосовое сообщение.'],
    'audio idle',
  ],
  ['refuse, press, 900, let go', ['records', 'audio: no room'], 'audio recording locked stopped'],
  [
    'refuse, press, 900, let go, 0, accept, send',
    ['records', 'audio: no room', 'sent', 'let go'],
    'audio idle',
  ],
])('%s', async (script, said, state) => {
  expect(await setUp()(script)).toEqual({ said, state })
})

test.each<[script: string, said: string[]]>([
  ['press, 900, let go', ['records', 'sent', 'let go']],
  ['press, 900, left, 100, let go', ['records', 'let go']],
  ['press, 900, up, let go, leave', ['records', 'let go']],
])('in video mode: %s', async (script, said) => {
  const run = setUp()
  // Recording starts out in audio mode, so one short press changes it to video.
  await run('press, let go')
  expect(await run(script)).toEqual({ said, state: 'video idle' })
})
