// Four cats that nobody could mix up.
import { at, limb, line, oval, path, round, solid, WHITE } from '../shapes.ts'
import type { Character } from './character.ts'

const whiskers = (x: number, y: number, apart: number, swing: number) =>
  [-1, 1]
    .map((side) =>
      at({ x: x + side * apart, y, wide: side, turn: side * 3 * swing }, line('M0 -4L24 -9M0 4L25 5', 3)),
    )
    .join('')
const nose = (x: number, y: number, colour = '#ff8fa0') => path(`M${x - 7} ${y - 4}h14l-7 8Z`, colour, 3.5)

/** Ginger, plump, with a striped tail: everybody's cat. */
export const cat: Character = {
  highest: 40,
  eyes: [128, 98, 26],
  mouth: [128, 125, 0.9],
  skin: '#f59a3c',
  top: [128, 52, 1.1],
  neck: [128, 150],
  belly: [128, 184],
  shoulders: [
    [92, 164],
    [164, 164],
  ],
  arm: { colour: '#f7a64b', width: 15, hand: '#fff3df' },
  hips: [
    [104, 214],
    [152, 214],
  ],
  foot: '#fff3df',
  behind: ({ swing }) =>
    limb(
      `M168 210Q226 214 ${212 + 8 * swing} 166Q${202 + 8 * swing} 146 ${220 + 12 * swing} 132`,
      '#f59a3c',
      15,
    ) + line(`M${206 + 7 * swing} 178l14 -5M${203 + 8 * swing} 158l15 2`, 6, '#c96a1c'),
  body: () =>
    solid(
      'M84 150Q64 216 96 222H160Q192 216 172 150Z',
      '#f7a64b',
      '#d87420',
      oval(128, 196, 28, 34, '#fff3df', 0),
    ) +
    solid(
      'M62 40Q60 28 72 34L104 52Q128 46 152 52L184 34Q196 28 194 40L200 92Q206 148 128 150Q50 148 56 92Z',
      '#f7a64b',
      '#d87420',
      path('M72 44L96 58L68 74Z M184 44L160 58L188 74Z', '#ffb7ab', 0) +
        line(
          'M116 50V70M128 46V74M140 50V70M52 108l18 3M54 122l17 0M204 108l-18 3M202 122l-17 0',
          7,
          '#c96a1c',
        ) +
        oval(128, 128, 28, 19, '#fff3df', 0),
    ),
  front: ({ swing }) => nose(128, 116) + whiskers(128, 122, 48, swing),
}

/** Nothing but round: a grey ball that rolls. */
export const roundCat: Character = {
  eyes: [128, 138, 30, 1.05],
  mouth: [128, 166],
  skin: '#9aa7bd',
  top: [128, 64, 1.1],
  neck: [128, 190],
  belly: [128, 196],
  shoulders: [
    [62, 178],
    [194, 178],
  ],
  arm: { colour: '#a9b6cb', width: 17 },
  hips: [
    [98, 222],
    [158, 222],
  ],
  foot: '#c6d0e0',
  behind: ({ swing }) => limb(`M194 196Q230 196 ${226 + 6 * swing} ${166 - 6 * swing}`, '#8795ae', 14),
  body: ({ swing }) =>
    at(
      { x: 78, y: 84, turn: -4 * swing },
      solid(
        'M-26 20Q-26 -30 -12 -28Q6 -24 28 -2Z',
        '#a9b6cb',
        '#8290aa',
        path('M-14 8Q-14 -14 -8 -14Q2 -10 12 0Z', '#f5b3bd', 0),
      ),
    ) +
    at(
      { x: 178, y: 84, turn: 4 * swing },
      solid(
        'M26 20Q26 -30 12 -28Q-6 -24 -28 -2Z',
        '#a9b6cb',
        '#8290aa',
        path('M14 8Q14 -14 8 -14Q-2 -10 -12 0Z', '#f5b3bd', 0),
      ),
    ) +
    solid(
      round(128, 148, 86, 80),
      '#a9b6cb',
      '#8290aa',
      oval(128, 204, 48, 40, '#e9eef6', 0) + line('M112 70V92M128 68V98M144 70V92', 7, '#7c8aa6'),
    ),
  front: ({ swing }) => nose(128, 156) + whiskers(128, 162, 62, swing),
}

/** Drawn by somebody on their first day. The lines tremble; one eye is larger. */
export const noobCat: Character = {
  highest: 38,
  eyes: [122, 92, 29, 0.85],
  mouth: [124, 116, 1.05],
  skin: '#fffdf6',
  top: [126, 52, 1],
  neck: [126, 140],
  belly: [124, 168],
  shoulders: [
    [92, 152],
    [160, 148],
  ],
  arm: { colour: '#fffdf6', width: 7 },
  hips: [
    [106, 196],
    [146, 196],
  ],
  foot: '#fffdf6',
  behind: ({ swing }) => limb(`M160 186Q196 190 192 166T${214 + 9 * swing} 132`, '#fffdf6', 6),
  body: ({ time }) => {
    const shake = (seed: number) => 2.6 * Math.sin(seed * 12.9 + Math.floor(time * 8) * 78.2)
    const d = `M${70 + shake(1)} ${78 + shake(2)}L${66 + shake(3)} ${26 + shake(4)}L${102 + shake(5)} ${54 + shake(6)}Q128 ${44 + shake(7)} ${146 + shake(8)} ${52 + shake(9)}L${190 + shake(10)} ${34 + shake(11)}L${184 + shake(12)} ${84 + shake(13)}Q${200 + shake(14)} 128 ${164 + shake(15)} 136Q${178 + shake(16)} 180 ${162 + shake(17)} 202Q126 ${210 + shake(18)} ${90 + shake(19)} 202Q${78 + shake(20)} 176 ${94 + shake(21)} 136Q${52 + shake(22)} 126 ${70 + shake(2)} 78Z`
    return (
      path(d, '#fffdf6', 6) +
      path('M76 70L75 42L94 58Z', '#ffb3c1', 0) +
      line('M104 176q4 6 9 0M138 180q4 6 9 0', 3, '#d9d2c4')
    )
  },
  front: ({ swing }) =>
    at({ x: 168, y: 108, turn: 4 * swing }, line('M0 0L34 -6M0 7L32 12', 3)) +
    at({ x: 80, y: 108, turn: -4 * swing }, line('M0 0L-32 -8M0 7L-30 9', 3)),
}

/** A tuxedo, a long neck, and feelings for a whole opera. */
export const dramaCat: Character = {
  highest: 30,
  eyes: [128, 92, 25, 1.08],
  mouth: [128, 121, 0.85],
  skin: '#55517a',
  ink: '#f3f0fa',
  top: [128, 48, 1],
  neck: [128, 148],
  belly: [128, 182],
  shoulders: [
    [98, 162],
    [158, 162],
  ],
  arm: { colour: '#3d3a57', width: 13, hand: WHITE },
  hips: [
    [108, 216],
    [148, 216],
  ],
  foot: WHITE,
  behind: ({ swing }) =>
    limb(
      `M156 212Q206 222 ${206 + 6 * swing} 178Q${200 + 10 * swing} 130 ${222 + 12 * swing} 112`,
      '#3d3a57',
      12,
    ) + limb(`M${211 + 11 * swing} 124Q${214 + 12 * swing} 117 ${222 + 12 * swing} 112`, WHITE, 12),
  body: () =>
    solid(
      'M104 128Q84 168 82 206Q82 224 104 224H152Q174 224 174 206Q172 168 152 128Z',
      '#3d3a57',
      '#1f1c33',
      path('M112 132Q96 170 110 206Q128 216 146 206Q160 170 144 132Z', WHITE, 0),
    ) +
    solid(
      'M70 22Q74 14 84 24L108 46Q128 42 148 46L172 24Q182 14 186 22L190 84Q200 134 128 140Q56 134 66 84Z',
      '#3d3a57',
      '#1f1c33',
      path('M78 34L98 54L76 66Z M178 34L158 54L180 66Z', '#e58aa0', 0) +
        path('M128 70Q122 104 92 122Q100 142 128 142Q156 142 164 122Q134 104 128 70Z', WHITE, 0),
    ),
  front: ({ swing }) =>
    nose(128, 111, '#ff7f96') +
    whiskers(128, 117, 44, swing) +
    path('M128 151L108 141V163ZL148 141V163Z', '#d92f4f', 4),
}
