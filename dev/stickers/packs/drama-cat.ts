// Feelings for a whole opera.
import { dramaCat } from '../characters/index.ts'
import { at, box } from '../shapes.ts'
import { keys, wave } from '../time.ts'
import { themed } from './pack.ts'

/**
 * Describes the cat's stickers for `themed`, which makes one pack of them at 320 pixels in the
 * `text` category. Here the written `id` is also the file name, so entries can change places
 * freely, but a changed id means a changed file. Motions that run through `keys` end on the value
 * they began with, so that the loop closes without a jump.
 */
export const dramaCatPack = themed('drama-cat', 'Drama Cat', dramaCat, [
  {
    id: 'funny-drama-cat-judgment',
    name: 'Judgment Cat',
    emoji: '🙄',
    search: 'side, eye, judge, doubt, suspicious, really, no',
    pose: 'stare',
    eyes: 'bored',
    mouth: 'flat',
    brows: 'one',
    scene: 'throne',
    // Eyes and head share their key times: both arrive at 0.3, hold until 0.75 and return
    // together.
    moves: (time) => ({
      look: [keys(time, [0, 0], [0.3, 1], [0.75, 1], [1, 0]), 0],
      turn: keys(time, [0, 0], [0.3, -4], [0.75, -4], [1, 0]),
    }),
  },
  {
    id: 'funny-drama-cat-keyboard-flop',
    name: 'Keyboard Flop',
    poster: 0.5,
    emoji: '😴',
    search: 'work, tired, sleep, office, monday, done',
    pose: 'sleep',
    scene: 'desk',
    air: 'zzz',
    // Eight keys of width 11 stand 14 apart, from -55 to 54, inside a board that runs from -62 to
    // 62. `Math.floor(time * 8)` picks the one that sits 2 lower: at 0.5 that is key 4, and each
    // has an eighth of the loop.
    front: (time) =>
      at(
        { x: 128, y: 190 },
        box(-62, -12, 124, 26, '#d5dae8', 6, 5) +
          [0, 1, 2, 3, 4, 5, 6, 7]
            .map((key) =>
              box(-55 + key * 14, -6 + (Math.floor(time * 8) === key ? 2 : 0), 11, 12, '#fff', 2, 2.5),
            )
            .join(''),
      ),
    moves: (time) => ({
      turn: 0,
      y: keys(time, [0, 34], [0.12, 50], [0.9, 50], [1, 34]),
      mouth: 'flat',
      eyes: 'shut',
      right: ['out', 10, 24],
      left: ['out', 10, 24],
    }),
  },
  {
    id: 'funny-drama-cat-empty-bowl',
    name: 'Empty Bowl Emergency',
    emoji: '😱',
    search: 'food, hungry, eat, help, panic, dinner',
    pose: 'panic',
    air: 'exclaim',
    beside: 'emptyBowl',
  },
  {
    id: 'funny-drama-cat-popcorn',
    name: 'Popcorn Witness',
    emoji: '🍿',
    search: 'watch, drama, interesting, gossip, wait, film',
    pose: 'munch',
    carries: 'popcorn',
    eyes: 'open',
    moves: (time) => ({ left: ['front', 10, 0], look: [wave(time, 2), 0] }),
  },
  {
    id: 'funny-drama-cat-trophy',
    name: 'Bare Minimum Champion',
    emoji: '🏆',
    search: 'win, best, first, proud, done, enough',
    pose: 'proud',
    scene: 'podium',
    wears: 'medal',
    holds: 'trophy',
    eyes: 'shut',
    air: 'confetti',
    moves: () => ({ right: ['out', 0, -16] }),
  },
  {
    id: 'funny-drama-cat-box-fail',
    name: 'Box Too Small',
    poster: 0.6,
    emoji: '📦',
    search: 'fail, fit, no, squeeze, fine',
    pose: 'stare',
    scene: 'smallBox',
    eyes: 'bored',
    mouth: 'flat',
    // The jump starts at -68, lands at -22 by 0.3, rebounds to -28 and rests from 0.46 to 0.9.
    // `tall` is at its lowest, 0.84, on landing, which makes the squash. The poster at 0.6 falls
    // in the rest, with the cat already in the box.
    moves: (time) => ({
      right: undefined,
      left: undefined,
      y: -22 + keys(time, [0, -46], [0.3, 0], [0.38, -6], [0.46, 0], [0.9, 0], [1, -46]),
      tall: keys(time, [0, 1.1], [0.3, 0.84], [0.4, 0.94], [0.9, 0.92], [1, 1.1]),
    }),
  },
  {
    id: 'funny-drama-cat-pretend-fine',
    name: 'Perfectly Fine',
    emoji: '😅',
    search: 'okay, fire, calm, help, everything, work',
    pose: 'sip',
    holds: 'mug',
    scene: 'fire',
    air: 'sweat',
    eyes: 'open',
    mouth: 'smile',
    moves: () => ({ eyes: 'open' }),
  },
  {
    id: 'funny-drama-cat-applause',
    name: 'Slow Clap',
    emoji: '👏',
    search: 'clap, bravo, great, irony, congratulations',
    pose: 'slowClap',
    air: 'ring',
  },
])
