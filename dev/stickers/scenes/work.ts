/*
 * Draws places of work and machines as SVG strings, in the same two layers around the figure as
 * the other scene tables. Furniture usually goes in front, to stand between the viewer and the
 * figure, while backdrops and screens go behind. Smooth movement is calculated from time directly,
 * and things that change in steps floor a multiple of it. No layer remembers the frame before.
 */
import { at, box, INK, line, oval, path, solid, text, WHITE } from '../shapes.ts'
import { fade, following, keys, wave } from '../time.ts'
import { type Scene } from './scene.ts'

export const work = {
  desk: {
    front: solid('M20 196H236V210H20Z', '#c98b4c', '#95602a', '', 5) + line('M40 210V240M216 210V240', 10),
  },
  office: {
    // Later parts cover earlier ones: the desk, then the laptop, then the steam, and the mug last,
    // so that the steam seems to come out of it.
    front: (time: number) =>
      solid('M14 202H242V216H14Z', '#c98b4c', '#95602a', '', 5) +
      line('M34 216V240M222 216V240', 10) +
      path('M74 148Q74 142 80 142H176Q182 142 182 148L188 198H68Z', '#b9bfd8', 5) +
      oval(128, 170, 9, 9, WHITE, 0) +
      box(58, 196, 140, 9, '#8a90ae', 4, 4.5) +
      [0, 1]
        .map((index) => {
          // Two wisps share the cycle, so one is on its way while the other starts over.
          const way = following(time, index, 2)
          // Each rises 16 units, from 176 to 160, and is scaled by fade, so it grows in and
          // shrinks away instead of popping.
          return at({ x: 214, y: 176 - 16 * way, there: fade(way) }, line('M0 6Q-5 0 0 -6', 3.5, '#b9c4d6'))
        })
        .join('') +
      box(204, 182, 20, 20, '#ff6b6b', 4, 4.5),
  },
  paperwork: {
    // Each triple is a pile's x and its number of sheets, stacked upwards 11 at a time: the
    // eleventh lies at 196 - 110 = 86. Sheets from index 7 up also sway, which is two in the first
    // pile, four in the second and none in the third. The sine offset is fixed by the index, so
    // lower sheets lie still.
    front: (time: number) =>
      solid('M14 206H242V220H14Z', '#c98b4c', '#95602a', '', 5) +
      [
        [32, 9],
        [190, 11],
        [166, 5],
      ]
        .map(([x, count]) =>
          Array.from(
            { length: count },
            (_, index) =>
              box(
                x + 4 * Math.sin(index * 2.3) + (index > 6 ? 3 * wave(time, 2) : 0),
                196 - index * 11,
                42,
                11,
                WHITE,
                2,
                3.5,
              ) + line(`M${x + 10} ${202 - index * 11}h20`, 2, '#b3bdd6'),
          ).join(''),
        )
        .join(''),
  },
  treadmill: {
    behind: line('M206 228L222 124M196 124H232', 12) + line('M206 228L222 124M196 124H232', 5, '#8a90ae'),
    // Marks run from x = 214 to 38, inside the belt's 24 to 232, so none sticks out at the ends.
    front: (time: number) =>
      box(24, 232, 208, 16, '#3f3c58', 8, 5) +
      [0, 1, 2, 3, 4, 5]
        .map((index) => line(`M${214 - 176 * following(time * 2, index, 6)} 236l-6 8`, 4, '#8a90ae'))
        .join(''),
  },
  stage: {
    size: 0.8,
    // Both feet of the light shift by the same amount and its tip stays at (128, -30), so it
    // swings without getting wider. It is drawn before the curtains, which cover its edges. These
    // mirror each other around x = 128; change one and the other needs the same.
    behind: (time: number) =>
      box(-2, -30, 260, 266, '#6b2f5c', 0, 5) +
      `<path d="M128 -30L${22 + 12 * wave(time)} 240H${234 + 12 * wave(time)}Z" fill="#ffe9a0"/>` +
      solid(
        'M-6 -30H66Q58 100 6 236H-6Z',
        '#c92f4f',
        '#8f1c3c',
        line('M14 -30Q20 90 2 200M40 -30Q40 80 18 190', 5, '#8f1c3c'),
        5,
      ) +
      solid(
        'M262 -30H190Q198 100 250 236H262Z',
        '#c92f4f',
        '#8f1c3c',
        line('M242 -30Q236 90 254 200M216 -30Q216 80 238 190', 5, '#8f1c3c'),
        5,
      ),
    front: box(-8, 234, 272, 16, '#a9693a', 3, 5),
  },
  podium: {
    front: solid(
      'M58 204H198V250H58Z',
      '#ffd23e',
      '#d9981c',
      at({ x: 128, y: 240 }, text('1', 34, WHITE, 6)),
      6,
    ),
    up: 28,
  },
  lectern: {
    sits: true,
    front:
      solid('M78 164H178L166 240H90Z', '#a9693a', '#754220', oval(128, 204, 14, 14, '#ffd23e', 0), 6) +
      box(66, 154, 124, 13, '#c98b4c', 4, 5) +
      line('M164 154Q172 130 152 124', 5) +
      oval(150, 122, 7, 7, '#4a4d68', 4),
  },
  computer: {
    up: 18,
    // The last row of letters blinks: time * 4 floors to an odd number, and shows it, from 0.25 to
    // 0.5 and from 0.75 to 1.
    behind: (time: number) =>
      solid(
        'M20 30H236V176H20Z',
        '#4a4d68',
        '#2a2c44',
        box(34, 44, 188, 116, '#dff1ff', 4, 0) +
          at({ x: 60, y: 72 }, text('asd', 22, '#5b6cf0', 0)) +
          at({ x: 196, y: 100 }, text('fgh', 22, '#5b6cf0', 0)) +
          (Math.floor(time * 4) % 2 ? at({ x: 62, y: 140 }, text('jjjj', 22, '#5b6cf0', 0)) : ''),
        6,
      ) + box(108, 176, 40, 40, '#4a4d68', 2, 5),
    // One step in nine presses a key 2 units down. At time 0.5 the step is 4: column 4 in the
    // upper row, and columns 0 and 9 in the lower, where row * 4 shifts the pattern.
    front: (time: number) =>
      box(36, 212, 184, 34, '#d5dae8', 7, 5) +
      [0, 1]
        .map((row) =>
          [0, 1, 2, 3, 4, 5, 6, 7, 8, 9]
            .map((column) =>
              box(
                45 + column * 17,
                218 + row * 12 + (Math.floor(time * 9) === (column + row * 4) % 9 ? 2 : 0),
                13,
                9,
                WHITE,
                2,
                2,
              ),
            )
            .join(''),
        )
        .join(''),
  },
  hourglass: {
    // The upper sand sinks and narrows together to stay inside the glass: its surface goes from y
    // = -30 and 32 wide to y = -8 and 16 wide. Meanwhile the tip of the heap climbs from 34 to 12
    // above a fixed base at 44.
    behind: (time: number) =>
      at(
        { x: 218, y: 130 },
        box(-30, -56, 60, 11, '#c98b4c', 3, 4.5) +
          box(-30, 46, 60, 11, '#c98b4c', 3, 4.5) +
          path('M-22 -44H22Q20 -12 4 0Q20 12 22 46H-22Q-20 12 -4 0Q-20 -12 -22 -44Z', '#e6f5ff', 4.5) +
          path(`M${-16 + 8 * time} ${-30 + 22 * time}H${16 - 8 * time}L0 -2Z`, '#ffb52e', 0) +
          path(`M-18 44H18L0 ${34 - 22 * time}Z`, '#ffb52e', 0) +
          line('M0 0V34', 2.5, '#ffb52e'),
      ),
  },
  elevator: {
    size: 0.82,
    behind: box(20, 0, 216, 238, '#c3cde4', 4, 6),
    // The doors are in front, so they hide the figure until they part. The sign counts down from
    // 9, one floor for each fifth of the time: 7 at time 0.5.
    front: (time: number) => {
      // Each pair is a moment and how far the doors are open. At 0.8 their edges are 83.2 from the
      // middle, at x = 44.8 and 211.2. The first and last values are equal, so the loop closes
      // without a jump.
      const open = keys(time, [0, 0.02], [0.2, 0.8], [0.8, 0.8], [1, 0.02])
      return (
        path(`M24 4H${128 - 104 * open}V234H24ZM232 4H${128 + 104 * open}V234H232Z`, '#a9b3cc', 5) +
        box(14, -8, 228, 14, '#7d8ba5', 3, 5) +
        box(112, -28, 32, 20, INK, 4, 4) +
        at({ x: 128, y: -12 }, text(String(9 - Math.floor(time * 5)), 17, '#ff5d6c', 0))
      )
    },
  },
} satisfies Record<string, Scene>
