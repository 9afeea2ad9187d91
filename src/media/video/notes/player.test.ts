/*
 * Runs the note player through short scripts, such as "see a b, press a", and compares what the
 * picture element does in the end. A fake element stands in for the video: steps either call the
 * player or let the element tell an event, and the state left on the element becomes one phrase.
 * Time is faked too, so waiting for a still costs nothing.
 */
import { beforeEach, expect, test, vi } from 'vitest'

import type { Message } from '../../../messaging/index.ts'
import { createSound } from '../../sound.ts'
import { createNotePlayer } from './player.ts'

beforeEach(() => {
  vi.useFakeTimers()
  // capture reads this constant, which has to exist outside a browser. The fake picture has no
  // size, so capturing gives nothing and each file that gets that far counts as one without a
  // still.
  vi.stubGlobal('HTMLMediaElement', { HAVE_CURRENT_DATA: 2 })
})

/** As much of a video element as decides what plays. */
class Picture extends EventTarget {
  src = ''
  currentTime = 0
  duration = 10
  error: object | null = null
  muted = false
  loop = false
  paused = true
  /**
   * The body runs at once although the promise settles later, so a script can look at the result
   * without awaiting.
   */
  play = async () => void (this.paused = false)
  pause = () => void (this.paused = true)
  removeAttribute = () => void (this.src = '')
  load = () => {}
  tell(event: string, state: object = {}) {
    // State goes in first, because the listeners read currentTime and error from the element.
    Object.assign(this, state)
    this.dispatchEvent(new Event(event))
  }
}

/**
 * The file is named like the note, so src tells which note is loaded.
 */
const note = (id: string) => ({ id, attachment: { localUri: id } }) as Message

function setUp() {
  const picture = new Picture()
  const sound = createSound()
  const player = createNotePlayer({
    picture: picture as unknown as HTMLVideoElement,
    stills: { of: () => undefined, keep: () => {} },
    sound,
  })
  // Remembered from the last "see", so that "rush" and "rest" offer the same notes and change only
  // whether they may move.
  let ids: string[] = []
  const steps: Record<string, (...names: string[]) => void> = {
    see: (...seen) => player.offer((ids = seen).map(note), new Set(ids)),
    rush: () => player.offer(ids.map(note), new Set()),
    rest: () => player.offer(ids.map(note), new Set(ids)),
    move: () => picture.tell('timeupdate', { currentTime: 1 }),
    press: (id) => player.press(id),
    end: () => picture.tell('ended'),
    break: () => picture.tell('error', { error: {} }),
    cover: () => player.hold(true),
    uncover: () => player.hold(false),
    // Held first: otherwise stopping would go back to silence and start a note in view before
    // letting go.
    leave: () => {
      player.hold(true)
      player.stop()
    },
    voice: () => void sound.take(() => {}),
    wait: (ms) => void vi.advanceTimersByTime(Number(ms)),
  }
  return (script: string) => {
    for (const step of script.split(', ')) {
      const [name, ...names] = step.split(' ')
      steps[name](...names)
    }
    const how = picture.muted ? 'silently' : 'with sound'
    return picture.src ? `${picture.src} ${picture.paused ? 'stands' : how}` : 'nothing'
  }
}

// In "see a b, move", the time of 1 s is past the 0.35 s at which a still is due. The attempt for
// a fails, its wish drops from 2 to 1, and b, still at 2, takes over. After another move both
// stand at 1, and the one that plays stays.
test.each([
  ['see a b', 'a silently'],
  // Each shows itself once, then the last one goes on.
  ['see a b, move', 'b silently'],
  ['see a b, move, move', 'b silently'],
  ['see a b, wait 8000', 'b silently'],
  ['see a, break', 'nothing'],
  ['see a, rush', 'nothing'],
  ['see a, rush, rest', 'a silently'],
  ['see a b, press b', 'b with sound'],
  ['see a b, press a, press b', 'b with sound'],
  ['see a b, press a, press a', 'a stands'],
  ['see a b, press a, press a, press a', 'a with sound'],
  ['see a b, press a, rush', 'a with sound'],
  ['see a b, press a, see b', 'b silently'],
  ['see a, press a, end', 'a silently'],
  ['see a, press a, voice', 'a silently'],
  ['see a, press a, cover', 'a stands'],
  ['see a, press a, cover, uncover', 'a with sound'],
  ['see a, press a, leave', 'nothing'],
  ['see a, press a, leave, uncover', 'a silently'],
  // What can't be played doesn't keep the player, and can be tried again.
  ['see a b, press a, break', 'b silently'],
  ['see a b, press a, break, press b', 'b with sound'],
  ['see a b, press a, break, press a', 'a with sound'],
])('%s: %s', (script, expected) => {
  expect(setUp()(script)).toBe(expected)
})
