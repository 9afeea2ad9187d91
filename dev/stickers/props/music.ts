/*
 * Draws instruments and what goes with them, as strings for still ones and as functions of time
 * for the guitar and the maracas. Thin handles and sticks are made from two lines on the same
 * path, a wide one and then a narrower coloured one, which leaves an outline on both sides. Keep
 * the two paths equal when editing one.
 */
import { at, box, INK, line, oval, path, round, solid } from '../shapes.ts'
import { wave } from '../time.ts'

export const music = {
  cello:
    solid(
      'M-22 -6Q-32 -22 -14 -28H14Q32 -22 22 -6Q16 4 24 14Q36 44 0 46Q-36 44 -24 14Q-16 4 -22 -6Z',
      '#c96a2e',
      '#8f431b',
      '',
      6,
    ) +
    line('M0 46V62', 4) +
    box(-5, -76, 10, 54, '#4a2a1d', 3, 4) +
    path('M-6 -76Q-8 -92 4 -90Q10 -84 2 -80Z', '#8f431b', 4) +
    line('M-3 -70V34M3 -70V34', 1.8, '#ffe9c9') +
    line('M-12 4q-4 8 1 16M12 4q4 8 -1 16', 3, INK) +
    box(-10, 30, 20, 4, INK, 2, 0),
  bow: at(
    { turn: -8 },
    line('M-46 4H46', 6) + line('M-46 4H46', 2.5, '#f3e3cf') + line('M-46 -4Q0 -12 46 2', 4.5, '#7a3f20'),
  ),
  // Rocks around a resting tilt of -24 degrees, reaching -21 when wave gives 1. The neck starts at
  // x 18, inside the body, which is painted later and hides the joint. Strings and bridge follow
  // last, since they run across both.
  guitar: (time: number) =>
    at(
      { turn: -24 + 3 * wave(time, 2) },
      box(18, -7, 62, 12, '#6b3d22', 3, 4.5) +
        box(78, -10, 18, 18, '#4a2a1d', 4, 4.5) +
        solid(
          'M-38 0Q-38 -26 -14 -24Q0 -22 4 -14Q22 -20 24 0Q22 20 4 14Q0 22 -14 24Q-38 26 -38 0Z',
          '#f08a3c',
          '#b8571d',
          '',
          6,
        ) +
        oval(-2, 0, 8, 8, '#3a2030', 3.5) +
        line('M-24 -3H84M-24 3H84', 1.6, '#fff1d6') +
        box(-27, -8, 5, 16, INK, 2, 0),
    ),
  mic: at(
    { turn: 20 },
    box(-6, -6, 12, 40, '#3b3a52', 5, 4.5) +
      solid(
        round(0, -16, 14),
        '#c9cfdd',
        '#8a90a6',
        line('M-12 -20H12M-13 -12H13M-5 -28V-4M5 -28V-4', 2, '#7d839a'),
        4,
      ),
  ),
  drum:
    solid(
      'M-36 -14H36V22Q0 38 -36 22Z',
      '#ef4b5b',
      '#b02f45',
      line('M-34 -8L-20 26L-6 -4L8 30L20 -4L34 24', 4, '#ffe08a'),
      5,
    ) + oval(0, -14, 36, 11, '#fff6e6', 5),
  stick:
    line('M-8 14L12 -30', 9) + line('M-8 14L12 -30', 4, '#e9c08a') + oval(13, -32, 5.5, 5.5, '#e9c08a', 4),
  // The turn is around (0, 0), a point inside the handle, so a small movement there swings the
  // head, centred at y -24, through a wider arc.
  maracas: (time: number) =>
    at(
      { turn: 20 * wave(time, 4) },
      line('M0 20V-8', 9) +
        line('M0 20V-8', 4, '#e9c08a') +
        solid(round(0, -24, 15, 18), '#ff5d6c', '#b93048', line('M-18 -26H18M-18 -18H18', 4, '#ffd23e'), 4),
    ),
  trumpet:
    path('M-34 -8L-12 -4H32V4H-12L-34 12Z', '#ffcf4a', 4.5) +
    path('M30 -5h10v10h-10Z', '#ffcf4a', 4) +
    line('M-2 -4V-16M8 -4V-16M18 -4V-16', 5),
}
