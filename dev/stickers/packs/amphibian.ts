// Has seen everything, from a lily pad.
import { frog } from '../characters/index.ts'
import { at, INK, line, oval, path, WHITE } from '../shapes.ts'
import { bounce, keys } from '../time.ts'
import { numbered } from './pack.ts'

/**
 * Lists the frog's stickers as plain data and hands them to `numbered`, which names them by
 * position: the first becomes file 01 with id `motion-amphibian-01`, so inserting or reordering an
 * entry renumbers those after it. No `withWords` is given, so the result is an array with one
 * plain pack. Where a pose is not enough, `moves` and `front` are functions of a time that runs
 * from 0 towards 1.
 */
export const amphibianPack = numbered({
  title: 'Frog',
  emoji: '🐸',
  who: frog,
  folder: 'amphibian',
  pixels: 224,
  stickers: [
    { name: 'Ribbit', search: 'hello hi wave greet', pose: 'wave', scene: 'lilypad' },
    {
      name: 'None of my business',
      search: 'tea calm',
      pose: 'sip',
      holds: 'tea',
      eyes: 'bored',
      mouth: 'flat',
    },
    { name: 'Rain dance', search: 'happy party weather', pose: 'dance', scene: 'rain' },
    { name: 'Meditation', search: 'calm relax peace', pose: 'zen', scene: 'lilypad', air: 'bubbles' },
    {
      name: 'Fly for lunch',
      search: 'food eat hungry',
      pose: 'stare',
      eyes: 'open',
      mouth: 'o',
      poster: 0.5,
      // The grin lasts exactly as long as the tongue in `front` is out, between 0.35 and 0.7;
      // change both together.
      moves: (time) => ({ look: [1, -0.8], x: -20, mouth: time > 0.35 && time < 0.7 ? 'grin' : 'flat' }),
      front: (time) => {
        const out = keys(time, [0, 0], [0.35, 0], [0.48, 1], [0.55, 1], [0.7, 0], [1, 0])
        // Until 0.5 the fly circles within 8 of (236, 34). By then `out` is 1, so the tongue's tip
        // is at (232, 34), close enough for the fly to switch to the tip and ride it back to the
        // mouth at (108, 140).
        const [x, y] =
          time < 0.5
            ? [236 + 8 * Math.sin(25 * time), 34 + 8 * Math.cos(19 * time)]
            : [108 + 124 * out, 140 - 106 * out]
        // With `out` at 0 the curve would still bulge towards its control point at x 170, hence
        // the test.
        return (
          (out
            ? line(`M108 140Q170 ${120 - 30 * out} ${108 + 124 * out} ${140 - 106 * out}`, 17) +
              line(`M108 140Q170 ${120 - 30 * out} ${108 + 124 * out} ${140 - 106 * out}`, 9, '#ff7d92')
            : '') +
          (time < 0.7
            ? at(
                { x, y },
                path('M0 0Q-16 -18 -18 -6Q-14 4 0 0Q14 4 18 -6Q16 -18 0 0Z', '#dff4ff', 3) +
                  oval(0, 3, 7, 8, INK, 0),
              )
            : '')
        )
      },
    },
    { name: 'Prince', search: 'love kiss crown', pose: 'kiss', wears: 'crown', air: 'hearts' },
    {
      name: 'Frog in the throat',
      search: 'ill sick cough',
      pose: 'sneeze',
      wears: 'scarf',
      holds: 'tea',
      air: 'sweat',
    },
    { name: 'Cry', search: 'sad tears', pose: 'cry', scene: 'puddle', air: 'tears' },
    {
      name: 'Croaking with laughter',
      search: 'laugh funny lol',
      pose: 'laugh',
      front: (time) =>
        at(
          { x: 128, y: 172, size: 0.5 + 0.6 * bounce(time, 2) },
          oval(0, 0, 46, 34, '#f7f9d4', 5) + oval(-16, -12, 9, 5, WHITE, 0),
        ),
    },
    {
      name: 'Leap of faith',
      search: 'bye yes jump',
      pose: 'hop',
      air: 'dust',
      // `Math.abs` turns one sine into two leaps, highest at 0.25 and 0.75, and keeps y from going
      // below the ground at 0.
      moves: (time) => ({ y: -70 * Math.abs(Math.sin(2 * Math.PI * time)) }),
    },
  ],
})
