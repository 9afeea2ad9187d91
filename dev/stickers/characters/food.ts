// Pizza, banana, eggplant and shrimp.
import { at, INK, limb, line, oval, path, solid, WHITE } from '../shapes.ts'
import type { Character } from './character.ts'

const salami = (x: number, y: number, r = 14) =>
  oval(x, y, r, r * 0.92, '#d8412f', 3.5) +
  oval(x - 4, y - 3, 3, 2.4, '#f58a6b', 0) +
  oval(x + 4, y + 4, 2, 2, '#a82a20', 0)

export const pizza: Character = {
  highest: 34,
  eyes: [128, 108, 25],
  mouth: [128, 141],
  skin: '#ffc43d',
  top: [128, 44, 1.15],
  neck: [128, 166],
  belly: [128, 170],
  shoulders: [
    [76, 134],
    [180, 134],
  ],
  arm: { colour: '#ffb52e', width: 8, hand: WHITE },
  hips: [
    [116, 190],
    [140, 190],
  ],
  foot: '#e6413c',
  body: ({ swing }) =>
    solid(
      'M128 222Q118 216 46 82Q128 48 210 82Q138 216 128 222Z',
      '#ffcf4a',
      '#f0982a',
      salami(82, 100) +
        salami(176, 94, 13) +
        salami(128, 190, 12) +
        salami(98, 154, 9) +
        path('M158 158q7 -9 14 0q-5 8 -14 0Z', '#4f9d45', 2.5),
    ) +
    path(`M58 104Q60 ${128 + 3 * swing} 67 ${127 + 3 * swing}Q74 ${124 + 3 * swing} 72 130Z`, '#ffcf4a', 0) +
    solid(
      'M40 92Q28 66 52 52Q128 16 204 52Q228 66 216 92Q208 102 196 92Q128 64 60 92Q48 102 40 92Z',
      '#e59a4c',
      '#b9682a',
      line('M70 58q8 -6 16 -6M112 44q12 -3 22 0M168 52q10 3 14 8', 5, '#f9cf90'),
    ),
  front: () =>
    path(
      'M128 128Q114 119 104 130Q96 136 91 129Q94 143 110 141Q122 140 128 133Q134 140 146 141Q162 143 165 129Q160 136 152 130Q142 119 128 128Z',
      '#5b2f1d',
      3,
    ),
}

export const banana: Character = {
  eyes: [130, 96, 17, 0.9],
  blushes: 21,
  mouth: [131, 122, 0.9],
  skin: '#fff0b8',
  top: [128, 44, 0.85],
  neck: [130, 140],
  belly: [126, 174],
  shoulders: [
    [96, 152],
    [160, 152],
  ],
  arm: { colour: '#ffd22e', width: 11 },
  hips: [
    [112, 204],
    [142, 204],
  ],
  foot: '#7a4a2b',
  behind: ({ swing }) =>
    at(
      { x: 98, y: 142, turn: -8 + 7 * swing },
      solid('M0 -12Q-36 -14 -50 22Q-52 32 -42 28Q-18 12 6 22Z', '#ffd93b', '#e8a51c'),
    ) +
    at(
      { x: 160, y: 142, turn: 8 + 7 * swing },
      solid('M0 -12Q36 -14 50 22Q52 32 42 28Q18 12 -6 22Z', '#ffd93b', '#e8a51c'),
    ),
  body: ({ swing }) =>
    solid(
      `M98 150Q90 90 ${112 + 2 * swing} 52Q${130 + 3 * swing} 30 ${146 + 2 * swing} 52Q168 90 162 150Z`,
      '#fff4c9',
      '#f0cf86',
      line('M116 66Q110 84 109 100M150 132Q152 140 151 148', 3.5, '#e9c67a'),
    ) +
    solid(
      'M92 144Q104 156 112 140Q122 160 132 142Q142 160 150 140Q158 156 168 144Q180 196 146 214Q126 224 108 214Q78 194 92 144Z',
      '#ffd93b',
      '#e8a51c',
      line('M112 160Q106 190 116 212M148 160Q154 190 142 212', 4, '#f0b41f'),
    ) +
    path('M118 212h20l-3 10h-14Z', '#6b4526', 4),
}

export const eggplant: Character = {
  highest: 28,
  eyes: [124, 128, 23],
  mouth: [124, 162],
  skin: '#5d2f82',
  top: [132, 62, 1],
  neck: [126, 178],
  belly: [126, 188],
  shoulders: [
    [74, 160],
    [178, 162],
  ],
  arm: { colour: '#7a43a6', width: 12 },
  hips: [
    [108, 212],
    [146, 212],
  ],
  foot: '#39204f',
  body: ({ swing }) =>
    solid(
      `M${134 + 4 * swing} 56Q176 62 178 108Q196 140 190 176Q180 222 128 224Q70 224 62 174Q58 136 84 112Q88 60 ${134 + 4 * swing} 56Z`,
      '#7d46ab',
      '#4a2470',
      `<path d="M84 132Q76 158 84 182" stroke="#b58add" stroke-width="9" fill="none" stroke-linecap="round"/>`,
    ) +
    at(
      { x: 4 * swing, turn: 2 * swing },
      limb(`M134 54Q132 34 ${150 + 5 * swing} 26`, '#5d9c3f', 10) +
        solid(
          'M134 46Q168 46 182 78Q188 96 176 90Q164 84 158 84Q158 102 148 98Q138 88 132 86Q120 102 110 100Q104 92 110 82Q92 86 86 98Q78 104 80 88Q92 48 134 46Z',
          '#6fb24a',
          '#3f7c30',
        ),
    ),
}

export const shrimp: Character = {
  highest: 36,
  eyes: [96, 92, 20, 1.05],
  mouth: [88, 122, 0.95],
  skin: '#ff8a66',
  top: [106, 58, 0.95],
  neck: [100, 138],
  belly: [126, 158],
  shoulders: [
    [84, 146],
    [138, 148],
  ],
  arm: { colour: '#ff9d7a', width: 7 },
  hips: [
    [116, 192],
    [148, 200],
  ],
  foot: '#e45a48',
  behind: ({ swing }) =>
    line(
      `M92 62Q60 ${20 + 6 * swing} ${22 + 6 * swing} ${52 + 8 * swing}M104 58Q92 ${10 + 5 * swing} ${50 + 8 * swing} ${14 - 5 * swing}`,
      4.5,
      '#d9483f',
    ) +
    at(
      { x: 122, y: 214, turn: 10 * swing },
      solid(
        'M4 -10Q-26 -26 -48 -10Q-36 0 -46 14Q-18 22 6 8Z',
        '#ff7455',
        '#cf4034',
        line('M-6 -2L-34 -8M-6 2L-32 8', 3.5, '#c93d34'),
      ),
    ),
  body: () =>
    solid(
      'M98 54Q168 42 202 96Q228 146 196 196Q168 232 118 226Q108 214 120 202Q150 200 152 176Q150 156 122 154Q58 152 50 112Q48 64 98 54Z',
      '#ff9672',
      '#e2543f',
      line(
        'M134 48Q148 90 128 156M170 62Q168 110 146 160M204 98Q184 130 156 170M216 152Q184 160 156 184M188 206Q168 196 146 198',
        4.5,
        '#e8604b',
      ) + oval(70, 128, 26, 15, '#ffc3a8', 0),
    ) +
    line('M132 160l-8 14M148 168l-12 12M154 184l-14 6', 6, INK) +
    line('M132 160l-8 14M148 168l-12 12M154 184l-14 6', 2.5, '#ff9672'),
}
