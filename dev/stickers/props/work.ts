/*
 * Draws office, school, game and money items around (0, 0), some of them with lettering. Papers
 * with marks on them go through one small helper that lays the marks over a blank page, while the
 * other items join their shapes directly. Repeated parts, such as the blocks of the tower and the
 * keys of the calculator, have their places worked out from an index. The still ones are built
 * while the module loads, so what they call has to be defined above them.
 */
import { at, box, INK, line, oval, path, round, solid, text, WHITE } from '../shapes.ts'
import { bounce, wave } from '../time.ts'

/**
 * The marks arrive as a finished string and are simply added after the page, so nothing cuts them
 * off: the caller keeps them within x -22 to 22 and y -30 to 26. It stands before work because
 * clipboard, grade and reportDown call it while that object is being built.
 */
const sheet = (marks: string, colour = WHITE) => box(-22, -30, 44, 56, colour, 4, 4.5) + marks

/**
 * Two entries place their parts by arithmetic. In tower, a block rises 13 units with each index,
 * from y 14 to -51, and the remainder shifts its left edge between -29 and -23 for an uneven pile.
 * In calculator, row + column is above 3 just for row 2 and column 2, so one key, at the bottom
 * right, is orange.
 */
export const work = {
  phone: at(
    { turn: -14, size: 1.3 },
    box(-14, -30, 28, 50, '#2e2c44', 6, 4.5) +
      box(-9, -24, 18, 36, '#8fd6ff', 2, 0) +
      oval(0, 15, 2.5, 2.5, WHITE, 0),
  ),
  // The small light on the base is the one moving part: its half width is 3 plus the bounce, so 4
  // when bounce gives 1, while its half height stays at 1.5.
  laptop: (time: number) =>
    box(-46, -34, 92, 56, '#4a4d68', 7, 5) +
    box(-38, -27, 76, 42, '#cfe9ff', 3, 0) +
    oval(0, -6, 7, 7, '#7f93c9', 0) +
    path('M-58 22H58L50 34H-50Z', '#a9aec8', 5) +
    oval(0, 28, 3 + bounce(time, 4), 1.5, WHITE, 0),
  laptopBack:
    path('M-52 -34Q-52 -40 -46 -40H46Q52 -40 52 -34L56 18H-56Z', '#b9bfd8', 5) +
    path('M0 -6Q-10 -20 -14 -8Q-12 2 0 10Q12 2 14 -8Q10 -20 0 -6Z', '#ff6b8a', 0) +
    box(-64, 16, 128, 12, '#8a90ae', 6, 5),
  brush: at(
    { turn: -30 },
    line('M0 30V-8', 10) +
      line('M0 30V-8', 5, '#c98b4c') +
      path('M-7 -8H7Q10 -24 0 -36Q-10 -24 -7 -8Z', '#e8505b', 4),
  ),
  palette: solid(
    'M-34 4Q-34 -24 0 -24Q34 -24 34 0Q32 10 18 6Q8 6 10 16Q10 26 -6 24Q-34 22 -34 4Z',
    '#d9a066',
    '#a56c35',
    oval(-18, -2, 6, 6, '#ef4b4b', 0) +
      oval(-6, -13, 6, 6, '#ffd23e', 0) +
      oval(10, -13, 6, 6, '#57a84c', 0) +
      oval(22, -4, 5, 5, '#4c84e0', 0),
    4,
  ),
  book:
    path('M0 -18Q-18 -30 -42 -22V22Q-18 14 0 26Q18 14 42 22V-22Q18 -30 0 -18Z', '#4c84e0', 5) +
    path('M0 -14Q-16 -24 -36 -18V16Q-16 10 0 20Q16 10 36 16V-18Q16 -24 0 -14Z', WHITE, 3) +
    line('M0 -14V20M-28 -8Q-16 -12 -8 -6M-28 2Q-16 -2 -8 4M28 -8Q16 -12 8 -6M28 2Q16 -2 8 4', 3, '#b3bdd6'),
  newspaper:
    path('M-40 -30H40V24H-40Z', '#f3f0e6', 4.5) +
    box(-34, -24, 68, 9, INK, 1, 0) +
    box(-34, -10, 28, 20, '#b8c2d6', 1, 0) +
    line('M2 -8H34M2 -1H34M2 6H34M-34 17H34', 3, '#a7a292'),
  clipboard:
    sheet(line('M-12 -12H12M-12 -2H12M-12 8H4', 3.5, '#9aa4c0')) + box(-10, -37, 20, 11, '#f0a03c', 3, 4),
  grade: sheet(at({ y: 10 }, text('A+', 26, '#e2424f', 0))),
  reportDown: sheet(line('M-14 -16L-4 -6L2 -10L14 14', 5, '#e2424f')),
  letter:
    path('M-30 -18H30V20H-30Z', WHITE, 4.5) +
    line('M-30 -18L0 6L30 -18', 4.5) +
    path('M0 -2Q-7 -10 -9 -2Q-7 5 0 9Q7 5 9 -2Q7 -10 0 -2Z', '#ef3f5f', 3),
  stamp:
    box(-5, -26, 10, 24, '#c98b4c', 4, 4) +
    oval(0, -28, 10, 9, '#c98b4c', 4) +
    box(-20, -4, 40, 14, '#8a5a35', 4, 4.5) +
    box(-16, 10, 32, 6, '#e2424f', 1, 3),
  tower: [0, 1, 2, 3, 4, 5]
    .map(
      (index) =>
        box(-26 + (index % 2) * 6 - 3, 14 - index * 13, 52, 13, WHITE, 2, 4) +
        line(`M-14 ${20 - index * 13}H14`, 2.5, '#b3bdd6'),
    )
    .join(''),
  briefcase:
    path('M-12 -18V-28H12V-18', 'none', 6) +
    solid('M-32 -18H32V20H-32Z', '#a9693a', '#7a4522', line('M-32 0H32', 4, '#5f3418'), 5) +
    box(-6, -6, 12, 12, '#ffcf4a', 3, 4),
  magnifier:
    line('M10 12L28 34', 11) +
    line('M10 12L28 34', 5, '#c98b4c') +
    oval(-4, -6, 22, 22, '#cfe9ff', 6) +
    line('M-14 -12Q-8 -20 2 -19', 4, WHITE),
  calculator:
    box(-20, -30, 40, 58, '#4a4d68', 6, 5) +
    box(-14, -24, 28, 14, '#bfe8c4', 2, 0) +
    [0, 1, 2]
      .map((row) =>
        [0, 1, 2]
          .map((column) =>
            box(-14 + column * 10, -4 + row * 9, 7, 6, row + column > 3 ? '#ff9a2e' : WHITE, 1, 0),
          )
          .join(''),
      )
      .join(''),
  camera:
    box(-32, -20, 64, 44, '#4a4d68', 8, 5) +
    box(-14, -28, 24, 10, '#4a4d68', 3, 5) +
    oval(0, 2, 15, 15, '#8fd6ff', 5) +
    oval(0, 2, 7, 7, '#2c4f8a', 0) +
    oval(-4, -3, 3, 3, WHITE, 0) +
    oval(23, -11, 3.5, 3.5, '#ff5d6c', 0),
  // Buttons and cross are inside the turned group, so they keep their places on the pad while it
  // shakes by up to 4 degrees for wave values within 1.
  gamepad: (time: number) =>
    at(
      { turn: 4 * wave(time, 4) },
      solid(
        'M-30 -18Q0 -26 30 -18Q44 4 38 22Q28 28 18 12H-18Q-28 28 -38 22Q-44 4 -30 -18Z',
        '#5a5f86',
        '#373a5c',
        '',
        5,
      ) +
        line('M-20 -8V4M-26 -2H-14', 5, WHITE) +
        oval(16, 2, 4, 4, '#ff5d6c', 0) +
        oval(24, -6, 4, 4, '#ffd23e', 0),
    ),
  trophy:
    path('M-20 -24H-34Q-34 0 -14 2M20 -24H34Q34 0 14 2', 'none', 9) +
    line('M-20 -24H-34Q-34 0 -14 2M20 -24H34Q34 0 14 2', 3.5, '#ffd23e') +
    solid('M-22 -32H22Q22 10 6 12V22H-6V12Q-22 10 -22 -32Z', '#ffd23e', '#dd9a1a', '', 5) +
    box(-16, 20, 32, 12, '#8a5a35', 3, 4.5),
  medal:
    path('M-12 -40L0 -8L12 -40', '#4c84e0', 4.5) +
    solid(round(0, 6, 18), '#ffd23e', '#dd9a1a', '', 4) +
    at({ y: 14 }, text('1', 22, '#a8641a', 0)),
  diploma:
    path('M-38 -24H38V20H-38Z', '#fff6dc', 4.5) +
    line('M-22 -12H22M-26 -2H26', 3.5, '#c7b58a') +
    oval(22, 14, 9, 9, '#e2424f', 4) +
    line('M-26 10H4', 3.5, '#c7b58a'),
  moneybag:
    solid('M-10 -20Q-34 4 -28 24Q0 36 28 24Q34 4 10 -20Z', '#b9965a', '#866632', '', 6) +
    path('M-14 -32Q0 -24 14 -32L9 -18H-9Z', '#b9965a', 4.5) +
    at({ y: 18 }, text('$', 30, '#ffe08a', 4)),
  // Spinning is shown by narrowing the coin, not by turning it. The width is 1 at time 0, 0.25 at
  // time 0.25 and 1 again at time 0.5, so it narrows twice as time goes from 0 to 1. The absolute
  // value keeps the sign on it from being mirrored, and the base of 0.25 keeps the coin from
  // vanishing edge on.
  coin: (time: number) =>
    at(
      { wide: 0.25 + 0.75 * Math.abs(Math.cos(Math.PI * 2 * time)) },
      solid(round(0, 0, 18), '#ffd23e', '#dd9a1a', '', 4) + at({ y: 8 }, text('$', 22, '#a8641a', 0)),
    ),
  card:
    box(-28, -18, 56, 36, '#5b6cf0', 6, 4.5) +
    box(-28, -10, 56, 8, INK, 0, 0) +
    box(-21, 4, 14, 8, '#ffd23e', 2, 0),
  calendar:
    box(-28, -24, 56, 52, WHITE, 5, 4.5) +
    path('M-28 -10V-20Q-28 -24 -23 -24H23Q28 -24 28 -20V-10Z', '#e2424f', 4.5) +
    line('M-14 -30V-18M14 -30V-18', 5),
  // Both hands are drawn pointing up from the centre and then turned. While the long one makes a
  // full circle, the red one moves 30 degrees, a twelfth, as on a real dial: from 60, which is two
  // o'clock, to 90, which is three. The centre cap comes last to hide their ends.
  clock: (time: number) =>
    solid(round(0, 0, 30), WHITE, '#cfd7ea', line('M0 -24V-20M0 24V20M-24 0H-20M24 0H20', 4, '#8d97b3'), 5) +
    at({ turn: 360 * time }, line('M0 0V-18', 4.5)) +
    at({ turn: 30 * time + 60 }, line('M0 0V-12', 5, '#e2424f')) +
    oval(0, 0, 3.5, 3.5, INK, 0),
  // Shift and tilt get different second arguments, 8 and 7, so the rattle isn't one movement
  // repeated in both. The hands don't turn on the face; they shake with the rest. Bells and legs
  // come before the body, which covers where they join it.
  alarm: (time: number) =>
    at(
      { x: 2 * wave(time, 8), turn: 6 * wave(time, 7) },
      oval(-17, -25, 10, 9, '#ffd23e', 4.5) +
        oval(17, -25, 10, 9, '#ffd23e', 4.5) +
        line('M-16 24L-22 32M16 24L22 32', 6) +
        solid(round(0, 0, 28), '#ff6b6b', '#c93c4a', '', 5) +
        oval(0, 0, 19, 19, WHITE, 3) +
        line('M0 0V-12M0 0L8 5', 4.5),
    ),
  // The spark is drawn around its own centre and moved to (33, -29), next to the end of the fuse
  // at (32, -28), so it grows and shrinks in place, from 0.8 to 1.2 as bounce goes from 0 to 1.
  // The cap is painted after the fuse and hides its start.
  bomb: (time: number) =>
    line('M14 -18Q22 -32 32 -28', 5) +
    at(
      { x: 33, y: -29, size: 0.8 + 0.4 * bounce(time, 5) },
      path('M0 -12L3 -4L12 -4L5 2L8 11L0 5L-8 11L-5 2L-12 -4L-3 -4Z', '#ffb52e', 3),
    ) +
    solid(round(0, 6, 24), '#3f3c58', '#22203a', oval(-9, -3, 5, 6, '#8582a8', 0), 5) +
    box(4, -26, 14, 10, '#6a6788', 2, 4),
  hammer: at(
    { turn: 15 },
    line('M0 30V-16', 11) + line('M0 30V-16', 5.5, '#c98b4c') + box(-20, -34, 40, 20, '#8d97b3', 4, 5),
  ),
}
