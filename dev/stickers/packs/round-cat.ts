// A ball with a face. It does what balls do.
import { roundCat } from '../characters/index.ts'
import { line } from '../shapes.ts'
import { bounce, wave } from '../time.ts'
import { numbered } from './pack.ts'

/**
 * Describes the stickers of a cat that is mostly body, passed to `numbered` at 224 pixels. Several
 * of them spread `none` into their `moves` to do without arms. Its keys are present with the value
 * undefined, because a spread lets such a key replace an earlier value, while a missing key would
 * leave it. It is spread first, so keys written after it win.
 */
const none = { right: undefined, left: undefined } as const

export const roundCatPack = numbered({
  title: 'Round Cat',
  emoji: '🐈',
  who: roundCat,
  folder: 'round-cat',
  pixels: 224,
  stickers: [
    {
      name: 'Bounce',
      search: 'hello hi happy joy',
      pose: 'hop',
      eyes: 'happy',
      mouth: 'cat',
      air: 'dust',
      // One bounce drives height and shape: 0.82 tall on the ground, 1.1 at the top, 60 up.
      moves: (time) => ({ ...none, y: -60 * bounce(time, 2), tall: 0.82 + 0.28 * bounce(time, 2) }),
    },
    {
      name: 'Roll away',
      search: 'bye goodbye later no',
      pose: 'stare',
      mouth: 'cat',
      // The path is a circle of radius 84 around (0, -84): it starts at (0, 0), is at (-84, -84)
      // at 0.25 and at (0, -168) halfway. One full turn goes with it, so the loop closes.
      moves: (time) => ({
        ...none,
        turn: 360 * time,
        x: -84 * Math.sin(2 * Math.PI * time),
        y: -84 + 84 * Math.cos(2 * Math.PI * time),
      }),
      poster: 0.08,
      // Each streak slides from x 30 to -10 three times a loop. The whole number 3 makes the end
      // meet the start, and `index * 0.3` keeps the four apart.
      behind: (time) =>
        [60, 110, 160, 205]
          .map((y, index) => line(`M${30 - 40 * ((time * 3 + index * 0.3) % 1)} ${y}h-36`, 7, '#a9b9d6'))
          .join(''),
    },
    {
      name: 'Too full',
      search: 'food eat hungry no more',
      pose: 'sleep',
      mouth: 'wobble',
      beside: 'emptyBowl',
      air: 'sweat',
      moves: (time) => ({ tall: 0.92 + 0.04 * wave(time) }),
    },
    {
      name: 'Puddle',
      search: 'tired melt hot',
      pose: 'melt',
      moves: (time) => ({ ...none, tall: 0.56 + 0.04 * wave(time), lean: 0 }),
    },
    {
      name: 'Balloon',
      search: 'fly dream happy',
      pose: 'float',
      eyes: 'shut',
      holds: 'balloons',
      moves: (time) => ({ right: ['up', -40, 0], y: -20 + 12 * wave(time) }),
    },
    { name: 'Love ball', search: 'heart kiss hug', pose: 'love', mouth: 'cat', air: 'hearts' },
    {
      name: 'Loaf',
      search: 'calm sleep bread',
      pose: 'stare',
      eyes: 'shut',
      mouth: 'cat',
      scene: 'plate',
      moves: (time) => ({ ...none, tall: 0.8 + 0.02 * wave(time) }),
    },
    { name: 'Rolling tears', search: 'cry sad', pose: 'cry', scene: 'puddle', air: 'tears' },
    {
      name: 'Grumpy ball',
      search: 'angry mad',
      pose: 'sulk',
      eyes: 'angry',
      air: 'anger',
      moves: (time) => ({ ...none, x: 3 * wave(time, 6) }),
    },
    {
      name: 'Does not fit',
      search: 'box no fail',
      pose: 'stare',
      eyes: 'bored',
      mouth: 'flat',
      scene: 'smallBox',
      moves: () => ({ ...none, y: -34 }),
    },
    { name: 'Snooze', search: 'night tired', pose: 'sleep', carries: 'fish', air: 'zzz' },
  ],
})
