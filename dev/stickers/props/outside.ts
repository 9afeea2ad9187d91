/*
 * Draws things for sport, travel, garden and parties in the space around (0, 0). Moving items work
 * in two ways: a whole group is turned or scaled from the time, or a row of indexes is mapped to
 * small pieces that fly off, with their own progress taken from the following helper. What must
 * stay still, such as a handle or a can, is joined outside the moving group.
 */
import { at, box, INK, line, oval, path, round, solid, WHITE } from '../shapes.ts'
import { fade, following, wave } from '../time.ts'

/**
 * Work is the one group spread after this in index.ts, so a key repeated there replaces the one
 * here, while a key here replaces the same one in food, home or music.
 */
export const outside = {
  // The centre patch and the rim patches turn with the ball as one group: time 0.25 gives 90
  // degrees, and time 1 gives 360, the same picture as time 0. The rim patches reach 26 from the
  // centre, a little past the radius of 24.
  ball: (time: number) =>
    at(
      { turn: 360 * time },
      solid(
        round(0, 0, 24),
        WHITE,
        '#c3cbe0',
        path('M0 -9L9 -2L5 8H-5L-9 -2Z', INK, 0) +
          path(
            'M0 -26L8 -20L0 -14L-8 -20ZM24 -6L16 -2L20 8ZM-24 -6L-16 -2L-20 8ZM-12 22L-8 14L0 22ZM12 22L8 14L0 22Z',
            INK,
            0,
          ),
        5,
      ),
    ),
  barbell:
    box(-66, -3, 132, 7, '#a9b3cc', 3, 4) +
    [-1, 1]
      .map(
        (side) =>
          box(side * 50 - 8, -26, 16, 52, '#4a4d68', 4, 5) + box(side * 64 - 6, -18, 12, 36, '#6a6f92', 4, 5),
      )
      .join(''),
  dumbbell:
    box(-16, -4, 32, 8, '#a9b3cc', 2, 4) +
    box(-26, -13, 12, 26, '#4a4d68', 4, 4.5) +
    box(14, -13, 12, 26, '#4a4d68', 4, 4.5),
  racket:
    line('M0 12V42', 11) +
    line('M0 12V42', 5, '#e2424f') +
    oval(0, -10, 19, 24, '#fffbe9', 6) +
    line('M-16 -10H16M-14 -20H14M-14 0H14M-7 -30V10M0 -32V12M7 -30V10', 1.8, '#9aa4c0'),
  sword: at(
    { turn: 12 },
    path('M-6 -4L-5 -62L0 -72L5 -62L6 -4Z', '#dfe7f7', 4.5) +
      line('M0 -60V-6', 2.5, '#a9b3cc') +
      box(-18, -6, 36, 8, '#ffcf4a', 3, 4.5) +
      box(-4, 2, 8, 20, '#7a4522', 3, 4),
  ),
  // The star is drawn around its own centre and then moved to (10, -30), so it twists and pulses
  // in place instead of circling the hand. It is painted after the stick and covers its end at (8,
  // -20).
  wand: (time: number) =>
    line('M-4 30L8 -20', 9) +
    line('M-4 30L8 -20', 4, '#ffe9f5') +
    at(
      { x: 10, y: -30, turn: 20 * wave(time), size: 1 + 0.15 * wave(time, 3) },
      path('M0 -18L5 -6L18 -5L8 3L11 16L0 9L-11 16L-8 3L-18 -5L-5 -6Z', '#ffd23e', 4),
    ),
  net:
    line('M0 34L10 -10', 9) +
    line('M0 34L10 -10', 4, '#c98b4c') +
    path('M-8 -18Q12 -34 34 -18Q38 20 20 22Q2 18 -8 -18Z', '#fff9', 4) +
    oval(13, -19, 21, 8, 'none', 5),
  shovel:
    line('M0 -44V20', 10) +
    line('M0 -44V20', 4.5, '#c98b4c') +
    path('M-13 14H13V30Q10 42 0 46Q-10 42 -13 30Z', '#a9b3cc', 4.5),
  bucket:
    path('M-20 -12Q0 -44 20 -12', 'none', 5) + solid('M-24 -12H24L18 24H-18Z', '#5b9cf0', '#3568b5', '', 5),
  map:
    path('M-36 -22L-12 -30L12 -22L36 -30V20L12 28L-12 20L-36 28Z', '#fff0c9', 4.5) +
    line('M-12 -28V20M12 -22V26', 3, '#c7b58a') +
    line('M-26 10Q-10 -6 4 6T28 -14', 3.5, '#e2424f') +
    line('M24 -20l8 10M32 -20l-8 10', 4, '#e2424f'),
  suitcase:
    path('M-10 -26V-40H10V-26', 'none', 6) +
    solid(
      'M-28 -26H28V30H-28Z',
      '#ff9038',
      '#c9611b',
      line('M-14 -26V30M14 -26V30', 5, '#c9611b') + oval(0, 2, 8, 8, '#8fd6ff', 0),
      5,
    ) +
    oval(-18, 34, 5, 5, INK, 0) +
    oval(18, 34, 5, 5, INK, 0),
  ticket:
    path('M-32 -16H32V-6Q24 0 32 6V16H-32V6Q-24 0 -32 -6Z', '#ffd23e', 4.5) +
    line('M12 -12V12', 3, '#c98a1a') +
    line('M-20 -4H4M-20 4H-4', 3.5, '#c98a1a'),
  tree:
    box(-5, 26, 10, 14, '#7a4522', 2, 4) +
    solid(
      'M0 -44L18 -16H10L26 8H14L30 30H-30L-14 8H-26L-10 -16H-18Z',
      '#4b9c5a',
      '#2f6e40',
      oval(-8, -8, 4, 4, '#ff5d6c', 0) +
        oval(6, 6, 4, 4, '#ffd23e', 0) +
        oval(-10, 20, 4, 4, '#6fb1ff', 0) +
        oval(14, 22, 4, 4, '#ff5d6c', 0),
      5,
    ) +
    at({ y: -48 }, path('M0 -9L3 -3L9 -3L4 2L6 8L0 5L-6 8L-4 2L-9 -3L-3 -3Z', '#ffd23e', 3.5)),
  // The cone is painted first and the six bits of confetti fly over it.
  popper: (time: number) =>
    path('M-14 30L4 -10L18 2Z', '#a78bff', 4.5) +
    [0, 1, 2, 3, 4, 5]
      .map((index) => {
        // The index sets both the start and the direction of a bit. With way at 1, index 0 has a
        // cosine of about 0.54 and lands at x 34, while index 3 has about -0.97 and lands at x
        // -27. The factor 0.7 ends the climb partway along fade's curve. The value of there begins
        // at 1.4 and drops below 1 once way passes 0.4, so the fading starts late. Four colours
        // serve six bits through the remainder, so indexes 4 and 5 repeat the first two.
        const way = following(time, index, 6)
        return at(
          {
            x: 12 + 40 * way * Math.cos(index * 1.3 - 1),
            y: -8 - 44 * fade(way * 0.7),
            turn: 400 * way,
            there: 1.4 - way,
          },
          box(-4, -3, 8, 6, ['#ff5d6c', '#ffd23e', '#5b9cf0', '#57c08a'][index % 4], 1, 2),
        )
      })
      .join(''),
  swatter: at(
    { turn: 10 },
    line('M0 36V-14', 8) +
      line('M0 36V-14', 3.5, '#a9b3cc') +
      box(-18, -52, 36, 40, '#ff7a45', 6, 4.5) +
      line('M-10 -46V-18M0 -46V-18M10 -46V-18M-14 -40H14M-14 -30H14M-14 -21H14', 2.5, '#b3431c'),
  ),
  // Two full turns as time goes from 0 to 1, which brings the blades back to where they began.
  // With three equal blades 120 degrees apart, a total that is a multiple of 120 keeps that true.
  // The hub comes last to cover the point where the blades meet.
  fan: (time: number) =>
    line('M0 0V34', 8) +
    at(
      { turn: 720 * time },
      [0, 120, 240]
        .map((turn) => at({ turn }, path('M0 0Q-16 -16 -4 -30Q14 -30 0 0Z', '#8fd6ff', 4)))
        .join(''),
    ) +
    oval(0, 0, 6, 6, '#ff7a45', 4),
  // The can and its nozzle stay still, and the drops are painted after them, starting near (-16,
  // -14).
  spray: (time: number) =>
    solid('M-14 -6H14V34H-14Z', '#57c08a', '#2f8a5c', box(-14, 6, 28, 14, WHITE, 0, 0), 5) +
    box(-8, -20, 16, 14, '#d5dae8', 3, 4) +
    [0, 1, 2, 3]
      .map((index) => {
        // The 4 matches the four indexes above. Subtracting 1.5 centres the spread: at a progress
        // of 1 the drops are 21 and 7 above and 7 and 21 below the nozzle's height, and 40 to the
        // left of where they began.
        const way = following(time, index, 4)
        return at(
          { x: -16 - 40 * way, y: -14 + (index - 1.5) * 14 * way, there: fade(way) },
          oval(0, 0, 6, 6, '#d6f3e2', 2.5),
        )
      })
      .join(''),
  // Leaves, body and face share one group, so the face tilts with the fruit. The leaves come first
  // because the body, whose top is at y -22, has to cover their base at y -20. The face follows
  // the body so that the crossed lines don't run over it.
  pineapple: (time: number) =>
    at(
      { turn: 8 * wave(time, 4) },
      path(
        'M0 -20Q-26 -34 -22 -48Q-8 -42 -6 -34Q-10 -54 0 -62Q10 -54 6 -34Q8 -42 22 -48Q26 -34 0 -20Z',
        '#57a84c',
        4.5,
      ) +
        solid(
          round(0, 10, 25, 32),
          '#ffbf2e',
          '#d98218',
          line(
            'M-28 -8L10 38M-20 -20L24 28M-4 -24L28 12M28 -8L-10 38M20 -20L-24 28M4 -24L-28 12',
            3,
            '#d98218',
          ),
          5,
        ) +
        at(
          { y: 6 },
          line('M-14 -6L-4 -2M14 -6L4 -2', 5) +
            oval(-8, 4, 3.5, 4, INK, 0) +
            oval(8, 4, 3.5, 4, INK, 0) +
            line('M-6 16Q0 10 6 16', 4),
        ),
    ),
}
