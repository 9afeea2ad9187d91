// Things to wear. Hats are drawn from the top of the head upwards, glasses between the eyes, the rest at the neck.
import { at, box, INK, line, oval, path, round, solid, text, WHITE } from '../shapes.ts'
import { bounce, wave } from '../time.ts'

/**
 * Keeps a table of wearable drawings as SVG fragments, each with the place on the body where its
 * own origin belongs. Stickers pick one by its key through `wears`. A fragment is either a string,
 * built once when the module loads, or a function that is given the time and draws that moment.
 * Pieces are joined with `+`, and what comes later in the string is painted over what came before.
 * The three helpers below are constants called while the table is being built, so they have to
 * stand above it.
 */
type Costume = { on: 'top' | 'eyes' | 'neck'; draw: string | ((time: number) => string) }

/**
 * Marks a drawing that starts from the top of the head. Up is negative, so the crown's points
 * reach -38, while its lower edge curves down to 12 and overlaps the head instead of balancing on
 * it. Some go much further down, such as `boxHead` to 92, and the halo floats with its centre
 * around -16. `as const` keeps `on` as the literal 'top'; as a plain string it would no longer fit
 * `Costume`.
 */
const top = (draw: Costume['draw']) => ({ on: 'top', draw }) as const
/**
 * Marks a drawing whose origin lies midway between the eyes, so pairs are made by mapping over the
 * sides -1 and 1. In `glasses` the lenses are centred at -25 and 25 with a radius of 19, which
 * leaves a gap from -6 to 6, just what the bridge spans. `dealGlasses` moves as well: it starts 60
 * above, reaches 0 at about 0.46 of the loop, and `Math.min` holds it there. Its rows are 30, 26
 * and 22 wide and 7 high, placed 7 apart, so the steps touch.
 */
const eyes = (draw: Costume['draw']) => ({ on: 'eyes', draw }) as const
/**
 * Marks a drawing that hangs from the neck, so most of it has positive y; the tie ends at 50.
 * Parts that lie on top come last, as in the medal, where the disc covers the end of the ribbon
 * and the figure goes over the disc. The beads of `lei` follow a parabola: at x 30 a bead is at y
 * -4, at x 18 about 7.5 and at x 6 about 13.3. Three colours taken by `index % 3` go round twice
 * over the six.
 */
const neck = (draw: Costume['draw']) => ({ on: 'neck', draw }) as const

/**
 * `satisfies` checks each entry against `Costume` yet keeps the exact keys in the type, which an
 * annotation would widen to any string. Entries that sway use one wave for all parts that belong
 * together: the nightcap's tip is at 58 plus 5 waves and its ball at 59 plus 5 waves, so the ball
 * stays on. The propeller turns by scaling its width with a cosine, 1 at the start, -1 at a sixth,
 * three whole cycles a loop. Flowers sit on an arc, at y -3 in the middle and about 4 at the ends.
 */
export const costumes = {
  sombrero: top(
    solid(
      'M-72 6Q-78 -10 -58 -8Q-30 2 -24 -4Q-24 -44 0 -46Q24 -44 24 -4Q30 2 58 -8Q78 -10 72 6Q40 24 0 22Q-40 24 -72 6Z',
      '#f0c04a',
      '#bf8420',
      line('M-26 -4Q0 8 26 -4M-66 4Q-30 20 0 18Q30 20 66 4', 5, '#e2424f') +
        line('M-24 -14Q0 -4 24 -14', 4, '#3f9c6a'),
      5,
    ),
  ),
  partyHat: top((time) =>
    at(
      { turn: 10 + 3 * wave(time, 2) },
      solid(
        'M-24 6L0 -52L24 6Q0 16 -24 6Z',
        '#7f6cf0',
        '#5240b8',
        oval(-6, -8, 5, 5, '#ffd23e', 0) + oval(8, -2, 5, 5, '#ff7fb0', 0) + oval(2, -26, 4, 4, '#7fe0c0', 0),
        5,
      ) + oval(0, -54, 8, 8, '#ffd23e', 4),
    ),
  ),
  crown: top(
    solid(
      'M-32 8L-36 -30L-16 -12L0 -38L16 -12L36 -30L32 8Q0 16 -32 8Z',
      '#ffd23e',
      '#dd9a1a',
      oval(0, 0, 5, 5, '#ef3f5f', 0) + oval(-18, -1, 4, 4, '#5b9cf0', 0) + oval(18, -1, 4, 4, '#5b9cf0', 0),
      5,
    ),
  ),
  chefHat: top(
    solid(
      'M-28 8V-12Q-50 -20 -40 -40Q-26 -54 -14 -44Q0 -60 14 -44Q26 -54 40 -40Q50 -20 28 -12V8Q0 14 -28 8Z',
      WHITE,
      '#c9d2e6',
      line('M-26 -4Q0 4 26 -4M-10 -14V-26M10 -14V-26', 3.5, '#c9d2e6'),
      5,
    ),
  ),
  nightcap: top(
    (time) =>
      solid(
        `M-36 10Q-34 -38 8 -40Q${50 + 5 * wave(time)} -36 ${58 + 5 * wave(time)} 6Q40 -16 34 10Q0 18 -36 10Z`,
        '#6f8ff0',
        '#4560bd',
        oval(-12, -12, 4, 4, WHITE, 0) + oval(8, -22, 4, 4, WHITE, 0) + oval(20, -6, 4, 4, WHITE, 0),
        5,
      ) +
      oval(59 + 5 * wave(time), 10, 9, 9, WHITE, 4.5) +
      box(-40, 4, 78, 13, WHITE, 6, 4.5),
  ),
  cap: top(
    path('M20 2Q60 -2 62 10Q40 18 16 12Z', '#c92f45', 5) +
      solid('M-32 10Q-36 -28 0 -30Q36 -28 32 10Q0 18 -32 10Z', '#ef4b5b', '#b02f45', '', 5) +
      oval(0, -31, 4, 3, '#c92f45', 3),
  ),
  propeller: top(
    (time) =>
      solid(
        'M-32 10Q-36 -26 0 -28Q36 -26 32 10Q0 18 -32 10Z',
        '#5b9cf0',
        '#3568b5',
        path('M-10 -32H10V16H-10Z', '#ffd23e', 0),
        5,
      ) +
      line('M0 -28V-38', 5) +
      at(
        { y: -40, wide: Math.cos(Math.PI * 6 * time) },
        path('M0 0Q-30 -10 -30 0Q-30 10 0 0Q30 -10 30 0Q30 10 0 0Z', '#ef4b5b', 4),
      ),
  ),
  cowboy: top(
    solid(
      'M-62 2Q-50 14 -30 2Q-28 -40 -10 -34Q0 -28 10 -34Q28 -40 30 2Q50 14 62 2Q58 22 0 20Q-58 22 -62 2Z',
      '#a9693a',
      '#754220',
      line('M-30 -4Q0 6 30 -4', 6, '#5a3118'),
      5,
    ),
  ),
  topHat: top(
    box(-44, 0, 88, 11, '#33304a', 5, 4.5) +
      solid('M-27 4L-30 -48H30L27 4Z', '#33304a', '#1c1a2c', path('M-34 -10H34V2H-34Z', '#e2424f', 0), 5),
  ),
  wizard: top((time) =>
    solid(
      'M-50 10Q-26 0 -22 -6L8 -74Q20 -64 26 -6Q30 0 50 10Q0 24 -50 10Z',
      '#5240b8',
      '#33267d',
      [
        [-4, -18],
        [10, -34],
        [8, -4],
      ]
        .map(([x, y]) =>
          at(
            { x, y, size: 0.45 + 0.08 * wave(time, 3) },
            path('M0 -14L4 -5L14 -4L6 3L9 13L0 7L-9 13L-6 3L-14 -4L-4 -5Z', '#ffd23e', 0),
          ),
        )
        .join(''),
      5,
    ),
  ),
  santa: top(
    (time) =>
      solid(
        `M-34 8Q-30 -44 10 -44Q${48 + 4 * wave(time)} -40 ${52 + 4 * wave(time)} -4Q36 -18 34 8Z`,
        '#e2424f',
        '#a82338',
        '',
        5,
      ) +
      oval(53 + 4 * wave(time), 2, 10, 10, WHITE, 4.5) +
      box(-40, 2, 80, 15, WHITE, 7, 4.5),
  ),
  pirate: top(
    solid(
      'M-48 10Q-44 -34 0 -36Q44 -34 48 10Q0 -4 -48 10Z',
      '#33304a',
      '#1c1a2c',
      oval(0, -16, 8, 7, WHITE, 0) +
        oval(-3, -16, 2, 2.4, INK, 0) +
        oval(3, -16, 2, 2.4, INK, 0) +
        line('M-12 -4L12 -10M12 -4L-12 -10', 3, WHITE),
      5,
    ),
  ),
  helmet: top(
    solid(
      'M-36 10Q-38 -34 0 -36Q38 -34 36 10Z',
      '#ffb52e',
      '#d27d14',
      path('M-7 -40H7V14H-7Z', '#ffd777', 0),
      5,
    ) + box(-46, 4, 92, 11, '#ffb52e', 5, 5),
  ),
  flowerCrown: top(
    [-30, -15, 0, 15, 30]
      .map((x, index) =>
        at(
          { x, y: 6 - 9 * Math.cos(x / 22) },
          [0, 72, 144, 216, 288]
            .map((turn) => at({ turn }, oval(0, -6, 5, 6, ['#ff9fcb', '#ffd23e', WHITE][index % 3], 3)))
            .join('') + oval(0, 0, 4, 4, '#ff9038', 2),
        ),
      )
      .join(''),
  ),
  halo: top((time) =>
    at(
      { y: -16 + 3 * wave(time) },
      `<ellipse rx="28" ry="8" fill="none" stroke="${INK}" stroke-width="13"/><ellipse rx="28" ry="8" fill="none" stroke="#ffe066" stroke-width="6"/>`,
    ),
  ),
  horns: top(path('M-30 6Q-44 -14 -30 -30Q-26 -12 -14 -4ZM30 6Q44 -14 30 -30Q26 -12 14 -4Z', '#e2424f', 5)),
  tangerine: top((time) =>
    at(
      { y: -13 + 1.5 * wave(time, 2), turn: 4 * wave(time) },
      solid(round(0, 0, 19, 17), '#ff9a2e', '#d96a14', oval(-7, -5, 4, 3, '#ffcf94', 0), 5) +
        path('M0 -16Q10 -28 20 -20Q12 -12 0 -16Z', '#57a84c', 4),
    ),
  ),
  bird: top((time) =>
    at(
      { y: -16 - 3 * bounce(time, 3) },
      solid(
        'M-18 4Q-16 -14 2 -14Q18 -12 16 4Q10 16 -4 14Q-16 14 -18 4Z',
        '#6fb1ff',
        '#3f77c9',
        oval(4, 6, 8, 6, WHITE, 0),
        4.5,
      ) +
        path('M16 -4L26 0L15 4Z', '#ff9a2e', 3.5) +
        oval(8, -5, 2.4, 2.8, INK, 0) +
        path('M-16 2L-30 -6L-18 -6Z', '#6fb1ff', 4) +
        line('M-4 14V20M4 14V20', 3.5),
    ),
  ),
  towel: top(
    solid(
      'M-34 12Q-46 -14 -20 -28Q0 -44 20 -28Q46 -14 34 12Q0 20 -34 12Z',
      WHITE,
      '#bcd0ea',
      line('M-30 4Q-10 -16 20 -26M-14 10Q4 -8 30 -10', 4.5, '#bcd0ea'),
      5,
    ),
  ),
  icepack: top(
    solid(
      'M-22 10Q-30 -22 0 -24Q30 -22 22 10Z',
      '#8fd6ff',
      '#4f9fd6',
      line('M-10 -8l8 8M6 -12l6 6', 4, WHITE),
      5,
    ) + box(-8, -32, 16, 9, WHITE, 3, 4.5),
  ),
  haircut: top(
    path(
      'M-44 14L-50 -10L-36 -2L-34 -24L-22 -8L-14 -14L-6 4L10 2L14 -30L22 -10L36 -26L36 -4L52 -8L44 16Q0 2 -44 14Z',
      '#8b8ea3',
      5,
    ) +
      at(
        { x: 60, y: -14, turn: 30 },
        oval(-7, 14, 7, 7, 'none', 5) +
          oval(7, 14, 7, 7, 'none', 5) +
          line('M-5 8L8 -20M5 8L-8 -20', 6, '#a9b3cc'),
      ),
  ),
  plunger: top(
    at(
      { turn: 14 },
      line('M0 -8V-56', 10) +
        line('M0 -8V-56', 5, '#e9c08a') +
        path('M-22 8Q-22 -16 0 -16Q22 -16 22 8Z', '#e2424f', 5),
    ),
  ),
  bucketHat: top(
    solid(
      'M-44 12L-26 -24Q0 -32 26 -24L44 12Q0 -2 -44 12Z',
      '#8fd08a',
      '#5a9c58',
      line('M-30 -4Q0 -14 30 -4', 5, WHITE),
      5,
    ),
  ),
  beret: top(
    at(
      { x: -4, turn: -8 },
      solid('M-42 4Q-46 -24 0 -26Q50 -26 44 2Q20 14 -42 4Z', '#e2424f', '#a82338', '', 5) +
        line('M4 -26V-34', 6),
    ),
  ),
  headset: top(
    `<path d="M-54 52Q-60 -8 0 -10Q60 -8 54 52" fill="none" stroke="${INK}" stroke-width="14" stroke-linecap="round"/><path d="M-54 52Q-60 -8 0 -10Q60 -8 54 52" fill="none" stroke="#6a6f92" stroke-width="6" stroke-linecap="round"/>` +
      box(-68, 34, 22, 34, '#ff5d8f', 9, 5) +
      box(46, 34, 22, 34, '#ff5d8f', 9, 5),
  ),
  boxHead: top(
    solid(
      'M-66 92V-14H66V92Z',
      '#d9a066',
      '#a56c35',
      box(-38, 30, 24, 12, INK, 2, 0) + box(14, 30, 24, 12, INK, 2, 0) + line('M-66 2H66', 4, '#a56c35'),
      6,
    ),
  ),
  cloth: top(
    solid(
      'M-40 14Q-38 -22 0 -24Q38 -22 40 14Q0 2 -40 14Z',
      '#ef4b5b',
      '#b02f45',
      oval(-16, -6, 3, 3, WHITE, 0) + oval(0, -12, 3, 3, WHITE, 0) + oval(16, -6, 3, 3, WHITE, 0),
      5,
    ),
  ),
  sunglasses: eyes(
    path('M-38 -11H-6Q-4 12 -20 13Q-38 14 -38 -11ZM38 -11H6Q4 12 20 13Q38 14 38 -11Z', '#2b2838', 4.5) +
      line('M-8 -9H8', 5.5) +
      line('M-30 -5L-22 4M14 -5L22 4', 3.5, '#8d88ab'),
  ),
  dealGlasses: eyes((time) =>
    at(
      { y: Math.min(0, -60 + 130 * time) },
      [-1, 1]
        .map(
          (side) =>
            [0, 1, 2]
              .map((row) => box(side * 22 - 15 + row * 2, -9 + row * 7, 30 - row * 4, 7, INK, 0, 0))
              .join('') + box(side * 22 - 10, -6, 6, 5, WHITE, 0, 0),
        )
        .join('') + box(-40, -11, 80, 5, INK, 0, 0),
    ),
  ),
  glasses: eyes(
    [-1, 1].map((side) => oval(side * 25, 0, 19, 18, '#ffffff33', 5)).join('') + line('M-6 -2Q0 -6 6 -2', 5),
  ),
  heartGlasses: eyes(
    [-1, 1]
      .map((side) =>
        at(
          { x: side * 25 },
          path('M0 18C-32 -2 -19 -24 0 -10C19 -24 32 -2 0 18Z', '#ff5d8f', 5) + line('M-8 -6l5 5', 4, WHITE),
        ),
      )
      .join('') + line('M-5 -4H5', 5),
  ),
  burglar: eyes(
    path(
      'M-50 -4Q-24 -22 0 -10Q24 -22 50 -4Q46 18 24 16Q8 14 0 6Q-8 14 -24 16Q-46 18 -50 -4Z',
      '#33304a',
      4.5,
    ) +
      [-1, 1]
        .map((side) => oval(side * 25, 0, 11, 9, WHITE, 3) + oval(side * 25 + 3, 1, 5, 6, INK, 0))
        .join(''),
  ),
  spaceHelmet: eyes(
    `<circle cy="4" r="72" fill="#bfe9ff" fill-opacity=".35" stroke="${INK}" stroke-width="13"/><circle cy="4" r="72" fill="none" stroke="#fff" stroke-width="5"/>` +
      line('M-50 -18Q-42 -44 -20 -52', 7, WHITE),
  ),
  monocle: eyes(oval(25, 0, 18, 18, '#ffffff44', 5) + line('M38 13Q46 40 34 58', 3, '#dd9a1a')),
  eyepatch: eyes(line('M-52 -20L50 4', 5) + path('M8 -14H42Q42 16 26 17Q10 16 8 -14Z', '#2b2838', 4)),
  sleepMask: eyes(
    solid(
      'M-48 -12Q0 -24 48 -12Q50 14 24 16Q8 16 0 6Q-8 16 -24 16Q-50 14 -48 -12Z',
      '#8f7cf0',
      '#5d4bc0',
      line('M-32 0Q-22 8 -13 0M13 0Q22 8 32 0', 4, WHITE),
      5,
    ),
  ),
  goggles: eyes(
    line('M-54 -4H54', 9) +
      [-1, 1]
        .map((side) => oval(side * 24, 0, 20, 17, '#9fe3ff', 6) + line(`M${side * 24 - 8} -4l6 -5`, 4, WHITE))
        .join(''),
  ),
  cucumbers: eyes(
    [-1, 1]
      .map(
        (side) =>
          oval(side * 25, 0, 16, 16, '#b9e89a', 5) +
          oval(side * 25, 0, 10, 10, '#dcf6c4', 0) +
          [0, 120, 240].map((turn) => at({ x: side * 25, turn }, oval(0, -5, 2, 3, '#7cb85a', 0))).join(''),
      )
      .join(''),
  ),
  scarf: neck((time) =>
    limbed(`M-30 -4Q0 14 30 -4M16 4Q${26 + 3 * wave(time)} 24 ${20 + 4 * wave(time)} 40`, '#ef4b5b', 13),
  ),
  tie: neck(
    path('M-8 -6H8L5 8L12 38L0 50L-12 38L-5 8Z', '#4c84e0', 4.5) +
      line('M-8 24L8 16M-9 36L10 28', 3.5, '#b9d4ff'),
  ),
  bowtie: neck(path('M0 0L-22 -12V12ZL22 -12V12Z', '#e2424f', 4.5) + oval(0, 0, 5, 5, '#a82338', 3.5)),
  medal: neck(
    line('M-16 -8L0 22L16 -8', 6, '#4c84e0') +
      oval(0, 28, 13, 13, '#ffd23e', 4.5) +
      at({ y: 34 }, text('1', 17, '#a8641a', 0)),
  ),
  goldChain: neck(
    `<path d="M-26 -10Q0 40 26 -10" fill="none" stroke="${INK}" stroke-width="11" stroke-linecap="round"/><path d="M-26 -10Q0 40 26 -10" fill="none" stroke="#ffd23e" stroke-width="5" stroke-dasharray="6 3"/>` +
      at({ y: 28 }, text('$', 30, '#ffd23e', 7)),
  ),
  badge: neck(
    at(
      { x: 4, y: 20, size: 1.3 },
      path('M0 -14L4 -5L14 -4L6 3L9 13L0 7L-9 13L-6 3L-14 -4L-4 -5Z', '#ffd23e', 3.5),
    ),
  ),
  bib: neck(
    path('M-26 -6Q0 10 26 -6Q36 34 0 40Q-36 34 -26 -6Z', WHITE, 4.5) +
      at({ y: 18, size: 0.6 }, path('M0 16C-22 0 -14 -16 0 -6C14 -16 22 0 0 16Z', '#ef4b5b', 0)),
  ),
  lei: neck(
    [-30, -18, -6, 6, 18, 30]
      .map((x, index) => oval(x, 14 - (x * x) / 50, 8, 8, ['#ff7fb0', '#ffd23e', '#7fe0c0'][index % 3], 4))
      .join(''),
  ),
} satisfies Record<string, Costume>

/**
 * Draws a soft band with a dark rim from a single path. The scarf passes two pieces in one `d`,
 * the loop around the neck and the loose end, and that matters: the rim of both is laid down
 * before the colour of either, so no dark line crosses the place where they meet. Two separate
 * calls would paint the second rim over the first colour. As a function declaration it is hoisted,
 * which is why the table above can refer to it.
 */
function limbed(d: string, colour: string, width: number) {
  // The wide line has to come first, since the coloured one covers its middle. The extra 9 is
  // shared by both sides: for the scarf's width of 13 the lower line is 22 wide and leaves a rim
  // of 4.5 on each side. `width` is therefore the width of the colour, not of the whole band.
  return line(d, width + 9) + line(d, width, colour)
}
