/*
 * Builds household and gift drawings as strings of SVG shapes, placed around the point (0, 0). A
 * still item is a finished string, made once when the module loads, while a moving item is a
 * function that takes a time and returns the string for that moment. Both join the results of the
 * shape helpers, and the order of joining is the order of painting, so a later piece covers an
 * earlier one. Motion comes in through the numbers handed to the at helper, worked out from the
 * time helpers, and no state is kept between calls.
 */
import { at, box, INK, line, oval, path, round, solid, WHITE } from '../shapes.ts'
import { following, fade, wave } from '../time.ts'

/**
 * Shared by heart, bigHeart, brokenHeart and heartLetter, so a change here alters four drawings.
 * The dip sits at y -14 and the point at y 24. The highlight at (-14, -10) and the crack, which
 * runs from y -16 down to y 24, are placed by hand to fit this outline and have to move with it.
 */
const heart = 'M0 24C-44 -6 -26 -34 0 -14C26 -34 44 -6 0 24Z'

/**
 * The keys become part of PropName in index.ts, where the groups are spread into one object. A key
 * also used in music, outside or work would be replaced by theirs without an error, and one also
 * used in food would replace that one.
 */
export const home = {
  // The beat is a change of scale around 1: a wave value of 1 gives size 1.08, and -1 gives 0.92.
  heart: (time: number) =>
    at(
      { size: 1 + 0.08 * wave(time, 2) },
      solid(heart, '#ff4b6e', '#c92750', oval(-14, -10, 6, 4, '#ffa8ba', 0), 5),
    ),
  // Same outline and beat as heart, but the swing of 0.08 is added to 2.1, so the pulse is weaker
  // in proportion. The last argument drops from 5 to 3 because scaling widens strokes too: 3 at
  // size 2.1 comes to about 6.3.
  bigHeart: (time: number) =>
    at(
      { size: 2.1 + 0.08 * wave(time, 2), y: -4 },
      solid(heart, '#ff4b6e', '#c92750', oval(-14, -10, 6, 4, '#ffa8ba', 0), 3),
    ),
  brokenHeart:
    solid(heart, '#ff4b6e', '#c92750', '', 5) +
    line('M0 -16L-7 -4L5 4L-4 12L1 24', 6, WHITE) +
    line('M0 -16L-7 -4L5 4L-4 12L1 24', 2.5),
  flowers:
    line('M-2 34L-12 -4M0 34V-12M2 34L14 -4', 5, '#4b9440') +
    [
      [-14, -12, '#ff7fb0'],
      [14, -10, '#ffd23e'],
      [0, -24, '#ff5d6c'],
    ]
      .map(([x, y, colour]) =>
        at(
          { x: x as number, y: y as number },
          [0, 72, 144, 216, 288]
            .map((turn) => at({ turn }, oval(0, -8, 6, 7, colour as string, 3)))
            .join('') + oval(0, 0, 5, 5, '#fff0b0', 3),
        ),
      )
      .join('') +
    path('M-16 10L0 40L16 10Q0 20 -16 10Z', '#9ad0f5', 4.5),
  rose:
    line('M0 40V-8M0 16Q10 12 14 4', 5, '#4b9440') +
    path('M0 14Q14 14 18 2Q6 0 0 14Z', '#5da640', 3.5) +
    solid(
      'M-15 -20Q-18 2 0 4Q18 2 15 -20Q8 -14 0 -24Q-8 -14 -15 -20Z',
      '#e2304f',
      '#a61c3c',
      line('M-6 -12Q0 -4 6 -12', 3, '#a61c3c'),
      4,
    ),
  gift:
    solid('M-28 -14H28V28H-28Z', '#5b9cf0', '#3568b5', box(-6, -14, 12, 44, '#ffd23e', 0, 0), 5) +
    box(-33, -20, 66, 14, '#76b1f7', 3, 5) +
    box(-6, -20, 12, 14, '#ffd23e', 0, 3) +
    path('M0 -20Q-26 -40 -22 -24Q-20 -18 0 -20Q20 -18 22 -24Q26 -40 0 -20Z', '#ffd23e', 4.5),
  // The string starts at (0, 0), so turning the group swings the balloon around the hand while the
  // held end stays put. The balloon spans y -98 to -42 and is painted after the knot, whose tip at
  // y -46 it hides.
  balloon: (time: number) =>
    at(
      { turn: 8 * wave(time) },
      line('M0 0Q-6 -20 2 -40', 4) +
        path('M-5 -38H5L0 -46Z', '#ef4b5b', 4) +
        solid(round(0, -70, 24, 28), '#ff6b7f', '#c93c58', oval(-9, -82, 5, 8, '#ffc2cb', 0), 5),
    ),
  // Three copies of one upright balloon are fanned out by their angle, here -26, 24 and 0 degrees,
  // plus a sway of up to 5 when wave stays within 1. The third value shifts the sway so that they
  // don't move together. The middle one comes last to lie over its neighbours. The shade '#0003'
  // is translucent black, so it suits the three different colours. The casts are needed because
  // rows mixing numbers and strings are typed as a union.
  balloons: (time: number) =>
    [
      [-26, '#5b9cf0', 0.1],
      [24, '#ffd23e', 0.2],
      [0, '#ff6b7f', 0],
    ]
      .map(([turn, colour, late]) =>
        at(
          { turn: (turn as number) + 5 * wave(time, 1, late as number) },
          line('M0 0Q-4 -30 0 -58', 4) +
            solid(round(0, -82, 20, 25), colour as string, '#0003', oval(-8, -92, 4, 6, WHITE, 0), 4.5),
        ),
      )
      .join(''),
  pillow: solid(
    'M-38 -20Q0 -28 38 -20Q46 0 38 20Q0 28 -38 20Q-46 0 -38 -20Z',
    '#cfe0ff',
    '#97aedd',
    line('M-26 -10l4 4M22 8l4 4', 4, WHITE),
    5,
  ),
  teddy:
    oval(-14, -24, 8, 8, '#c98b4c', 4) +
    oval(14, -24, 8, 8, '#c98b4c', 4) +
    solid(round(0, 16, 18, 18), '#d99a55', '#a86a2e', oval(0, 18, 9, 10, '#ffe9c9', 0), 4.5) +
    solid(round(0, -10, 20, 18), '#d99a55', '#a86a2e', oval(0, -4, 9, 7, '#ffe9c9', 0), 4.5) +
    oval(-7, -13, 2.6, 3, INK, 0) +
    oval(7, -13, 2.6, 3, INK, 0) +
    oval(0, -7, 3, 2.2, INK, 0),
  duster:
    line('M0 24V-6', 9) +
    line('M0 24V-6', 4, '#c98b4c') +
    solid('M-12 -6Q-24 -22 -12 -28Q-12 -46 0 -42Q12 -46 12 -28Q24 -22 12 -6Z', '#ff9fcb', '#d96aa0', '', 4.5),
  pan:
    line('M22 0H54', 12) +
    line('M22 0H54', 5.5, '#6b4526') +
    solid(round(0, 0, 28, 11), '#4a4d68', '#2a2c44', '', 5),
  // The first three pieces repeat those of pan, so a change to the pan has to be made in both. The
  // egg is painted last, at y -4 where fade gives 0 and at y -38 where it gives 1. It turns 360
  // degrees as time goes from 0 to 1, so it has the same side up at both ends.
  panEgg: (time: number) =>
    line('M22 0H54', 12) +
    line('M22 0H54', 5.5, '#6b4526') +
    solid(round(0, 0, 28, 11), '#4a4d68', '#2a2c44', '', 5) +
    at(
      { y: -4 - 34 * fade(time), turn: 360 * time },
      oval(0, 0, 17, 7, WHITE, 4) + oval(0, -1, 7, 4.5, '#ffb52e', 3),
    ),
  fork:
    line('M0 32V-4', 9) +
    line('M0 32V-4', 4, '#c9cfdd') +
    path('M-9 -34V-10Q0 2 9 -10V-34L4 -34V-14H2V-34H-2V-14H-4V-34Z', '#c9cfdd', 3.5),
  soap:
    solid('M-20 -8Q0 -16 20 -8V8Q0 16 -20 8Z', '#ffb6d5', '#e07fae', '', 4.5) +
    oval(18, -16, 6, 6, '#d9f1ff', 3) +
    oval(26, -26, 4, 4, '#d9f1ff', 3),
  duckToy:
    solid(
      'M-22 4Q-24 20 0 20Q24 20 24 -2Q14 4 6 -2Q14 -22 -4 -22Q-20 -20 -14 -2Z',
      '#ffd93b',
      '#dca11c',
      '',
      4.5,
    ) +
    path('M-18 -14L-28 -8L-16 -6Z', '#ff8f2e', 3.5) +
    oval(-6, -14, 2.6, 3, INK, 0),
  tissue: path('M-18 -14Q-4 -22 16 -16Q24 0 14 16Q0 12 -16 18Q-24 2 -18 -14Z', WHITE, 4.5),
  tissueBox:
    path('M-12 -16Q-20 -40 0 -34Q20 -46 14 -16Z', WHITE, 4.5) +
    solid('M-32 -16H32V18H-32Z', '#9ad0f5', '#5f9fd0', '', 5) +
    oval(0, -16, 16, 4, '#5f9fd0', 4),
  thermometer: at(
    { turn: 50 },
    line('M0 -34V8', 14) +
      line('M0 -34V8', 8, WHITE) +
      line('M0 -12V8', 4, '#ef3f5f') +
      oval(0, 12, 9, 9, '#ef3f5f', 4),
  ),
  mirror:
    line('M0 20V40', 12) +
    line('M0 20V40', 6, '#ff9fcb') +
    oval(0, 0, 20, 24, '#ff9fcb', 5) +
    oval(0, 0, 14, 18, '#d9f1ff', 0) +
    line('M-6 -8L2 -14M-6 2L8 -10', 3.5, WHITE),
  lipstick:
    box(-6, 0, 12, 24, INK, 2, 3) +
    box(-5, -8, 10, 10, '#ffd23e', 1, 3.5) +
    path('M-5 -8V-20L5 -26V-8Z', '#ef3f5f', 3.5),
  // The bottle is still and the puffs are painted after it, leaving from the nozzle side at about
  // (-14, -14).
  perfume: (time: number) =>
    box(-12, -6, 24, 28, '#ffc2e0', 5, 4.5) +
    box(-6, -16, 12, 10, '#ffd23e', 2, 4) +
    [0, 1, 2]
      .map((index) => {
        // Gives each puff its own progress from one shared time. The 3 matches the three indexes
        // above, so change them together. At a progress of 1 the puffs reach x -40 and y -24, -14
        // and -4, because index - 1 sends the first up, the second straight and the third down.
        const way = following(time, index, 3)
        return at(
          { x: -14 - 26 * way, y: -14 + (index - 1) * 10 * way, there: fade(way) },
          oval(0, 0, 4, 4, '#bfe6ff', 2),
        )
      })
      .join(''),
  key:
    line('M8 0H38M30 0V10M38 0V10', 9) +
    line('M8 0H38M30 0V10M38 0V10', 4, '#ffd23e') +
    oval(-4, 0, 13, 13, '#ffd23e', 4.5) +
    oval(-4, 0, 5, 5, WHITE, 3.5),
  umbrella: at(
    { turn: -16 },
    line('M0 40V-130M0 40Q0 50 10 48', 5.5) +
      at(
        { y: -104, size: 1.7 },
        solid(
          'M-60 -26Q-52 -74 0 -76Q52 -74 60 -26Q48 -38 36 -26Q20 -38 0 -26Q-20 -38 -36 -26Q-48 -38 -60 -26Z',
          '#ef4b5b',
          '#b02f45',
          path('M-36 -26Q-30 -70 0 -76Q30 -70 36 -26Q20 -38 0 -26Q-20 -38 -36 -26Z', '#ffd9de', 0),
          3.5,
        ),
      ),
  ),
  // The flame is drawn with its foot near 0 and then moved to y -26, so the stretch acts on the
  // tip and hardly on the foot: at 1.2 the tip goes from -18 to -21.6 and the foot from 2 to 2.4.
  // The wax is painted afterwards.
  candle: (time: number) =>
    at({ y: -26, tall: 1 + 0.2 * wave(time, 5) }, path('M0 -18Q12 -4 0 2Q-12 -4 0 -18Z', '#ffb52e', 4)) +
    box(-9, -22, 18, 44, '#fff6e6', 3, 4.5),
  remote:
    box(-10, -28, 20, 54, '#3f3c58', 5, 4.5) +
    oval(0, -18, 4.5, 4.5, '#ff5d6c', 0) +
    [0, 1, 2]
      .map((row) => oval(-4, -4 + row * 9, 2.5, 2.5, WHITE, 0) + oval(4, -4 + row * 9, 2.5, 2.5, WHITE, 0))
      .join(''),
  // The ball is a circle around (0, 0), so its rolling shows through the strands on it. The loose
  // thread is added outside the turned group and stays still on the ground.
  yarn: (time: number) =>
    at(
      { turn: 20 * wave(time) },
      solid(
        round(0, 0, 24),
        '#ff7fa5',
        '#cf4d78',
        line('M-20 -10Q0 -20 20 -6M-22 2Q0 -8 22 6M-16 14Q0 4 16 16M-8 -20Q10 0 6 22', 3.5, '#cf4d78'),
        5,
      ),
    ) + line('M18 16Q34 26 44 16T66 22', 4, '#cf4d78'),
  // The tail comes before the body, which covers the place where they join. Tail, ear and eye sit
  // in the same group, so the rocking keeps them together.
  mouseToy: (time: number) =>
    at(
      { turn: 6 * wave(time, 2) },
      line('M20 8Q36 12 38 -2', 4) +
        oval(-8, -12, 7, 7, '#ffb3c1', 3.5) +
        solid('M-26 10Q-20 -14 4 -12Q22 -8 22 10Z', '#a9b6cb', '#7d8ba5', '', 4.5) +
        oval(-16, 1, 2.4, 2.8, INK, 0),
    ),
  sock:
    path('M-10 -30H12V4Q12 14 2 18L-18 26Q-30 26 -26 12L-10 2Z', '#7fd0c0', 4.5) +
    line('M-10 -22H12M-10 -14H12', 4, WHITE),
  trash:
    solid(
      'M-24 -20H24L18 28H-18Z',
      '#9aa7bd',
      '#68758d',
      line('M-10 -12L-8 20M0 -12V20M10 -12L8 20', 4, '#68758d'),
      5,
    ) +
    box(-30, -30, 60, 10, '#b9c4d6', 4, 5) +
    line('M-8 -32Q0 -40 8 -32', 5),
  scroll:
    box(-26, -26, 52, 50, '#fff0c9', 2, 4.5) +
    box(-32, -34, 64, 12, '#e9c98f', 6, 4.5) +
    box(-32, 20, 64, 12, '#e9c98f', 6, 4.5) +
    line('M-16 -12H16M-16 -2H16M-16 8H6', 3.5, '#b58f54'),
  // The pale glint lies 8 units off the centre, so turning it carries it around inside the ball,
  // one round as time goes from 0 to 1. The white highlight is outside that turn and keeps its
  // place, as a reflection would. The ball is painted over the top of its stand.
  crystal: (time: number) =>
    path('M-22 24L-28 38H28L22 24Z', '#8a5a35', 4.5) +
    solid(
      round(0, 0, 28),
      '#a78bff',
      '#6c4fd0',
      at({ turn: 360 * time }, oval(8, 0, 12, 6, '#e6dcff', 0)) + oval(-10, -12, 6, 5, WHITE, 0),
      5,
    ),
  // The shared heart is halved and moved down by 4, which puts its point at y 16, inside the
  // envelope's lower edge at 20. Its outline is given as 7 because the halving brings it to 3.5.
  heartLetter: (time: number) =>
    at(
      { turn: 6 * wave(time, 2) },
      path('M-30 -18H30V20H-30Z', '#ffe3ea', 4.5) +
        line('M-30 -18L0 8L30 -18', 4.5) +
        at({ y: 4, size: 0.5 }, path(heart, '#ef3f5f', 7)),
    ),
}
