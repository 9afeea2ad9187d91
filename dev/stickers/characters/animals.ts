import { at, limb, line, oval, path, round, solid, WHITE } from '../shapes.ts'
import { wave } from '../time.ts'
import type { Character } from './character.ts'

export const koala: Character = {
  eyes: [128, 104, 32, 0.92],
  mouth: [128, 140, 0.85],
  skin: '#9fb0c4',
  top: [128, 50, 1.15],
  neck: [128, 156],
  belly: [128, 190],
  shoulders: [
    [96, 172],
    [160, 172],
  ],
  arm: { colour: '#a8b8cb', width: 16 },
  hips: [
    [106, 216],
    [150, 216],
  ],
  foot: '#8194ab',
  behind: ({ swing }) =>
    [-1, 1]
      .map((side) =>
        at(
          { x: 128 + side * 70, y: 78, wide: side, turn: side * 5 * swing },
          solid(
            'M-26 26Q-34 -30 4 -36Q44 -34 42 4Q46 12 36 14Q38 26 26 24Q22 36 10 30Q-6 42 -26 26Z',
            '#a8b8cb',
            '#7f92aa',
            oval(8, 2, 20, 20, '#f7c6cf', 0),
          ),
        ),
      )
      .join(''),
  body: () =>
    solid(round(128, 188, 46, 40), '#a8b8cb', '#7f92aa', oval(128, 196, 28, 30, '#eef3f8', 0)) +
    solid(
      'M128 50Q200 50 204 108Q204 158 128 160Q52 158 52 108Q56 50 128 50Z',
      '#b6c4d5',
      '#8294ab',
      line('M120 50l4 12M134 50l-2 12', 5, '#8fa1b7'),
    ),
  front: () =>
    path('M128 86Q144 86 145 108Q145 128 128 128Q111 128 111 108Q112 86 128 86Z', '#3a3148', 4) +
    oval(123, 97, 4, 6, '#8a7f9c', 0),
}

/** A cellist, and a romantic. */
export const bunny: Character = {
  highest: 10,
  eyes: [128, 120, 25],
  mouth: [128, 146, 0.85],
  skin: '#f1e6ee',
  top: [128, 78, 0.95],
  neck: [128, 166],
  belly: [128, 192],
  shoulders: [
    [98, 176],
    [158, 176],
  ],
  arm: { colour: '#fff8f4', width: 13 },
  hips: [
    [108, 218],
    [148, 218],
  ],
  foot: '#fff8f4',
  behind: ({ swing }) =>
    oval(172, 206, 15, 15, WHITE) +
    at(
      { x: 106, y: 88, turn: -9 + 5 * swing },
      solid(
        'M-16 4Q-30 -82 -6 -86Q20 -84 16 4Z',
        '#fff8f4',
        '#dccbd9',
        path('M-8 0Q-16 -66 -4 -70Q10 -66 8 0Z', '#ffb4c4', 0),
      ),
    ) +
    at(
      { x: 150, y: 88, turn: 12 + 8 * swing },
      solid(
        `M-16 4Q-20 -60 2 -64Q${30 + 4 * swing} -70 ${44 + 6 * swing} ${-36 + 4 * swing}Q24 -44 20 -26Q20 -10 16 4Z`,
        '#fff8f4',
        '#dccbd9',
        path('M-8 0Q-10 -44 4 -52Q12 -40 8 0Z', '#ffb4c4', 0),
      ),
    ),
  body: () =>
    solid('M98 152Q78 190 84 212Q90 226 128 226Q166 226 172 212Q178 190 158 152Z', '#fff8f4', '#dccbd9') +
    solid(
      'M128 78Q184 80 186 126Q184 164 128 164Q72 164 70 126Q72 80 128 78Z',
      '#fff8f4',
      '#dccbd9',
      oval(82, 140, 11, 7, '#ffc3cd', 0) + oval(174, 140, 11, 7, '#ffc3cd', 0),
    ) +
    path('M128 172L106 160Q102 172 106 184ZL150 160Q154 172 150 184Z', '#3b6fd9', 4.5) +
    oval(128, 172, 6, 6, '#2c56ad', 4),
  front: () =>
    path('M121 132h14l-7 8Z', '#ff7f99', 3.5) + path('M122 149h6v9h-6ZM128 149h6v9h-6Z', WHITE, 2.8),
}

export const unicorn: Character = {
  highest: 14,
  eyes: [122, 104, 29, 1],
  mouth: [122, 148, 0.85],
  skin: '#f3e3fb',
  top: [122, 58, 0.9],
  neck: [122, 172],
  belly: [126, 192],
  shoulders: [
    [96, 180],
    [156, 180],
  ],
  arm: { colour: WHITE, width: 14, hand: '#d79be8' },
  hips: [
    [106, 216],
    [148, 216],
  ],
  foot: '#d79be8',
  behind: ({ swing, time }) => {
    const mane = ['#ff7fb0', '#ffc94d', '#63d3c0', '#7f9dff']
    const tail = mane.map((colour, index) =>
      limb(
        `M160 202Q${206 + index * 5} ${206 - index * 10} ${196 + index * 9 + 7 * swing} ${222 - index * 19 + 4 * wave(time, 1, index / 6)}`,
        colour,
        11,
      ),
    )
    const hair = mane.map((colour, index) =>
      limb(
        `M${142 + index * 4} ${56 + index * 6}Q${206 - index * 3} ${64 + index * 16} ${186 - index * 3 + 6 * swing} ${100 + index * 22 + 4 * wave(time, 1, index / 5)}`,
        colour,
        16,
      ),
    )
    return tail.join('') + hair.join('')
  },
  body: () =>
    solid('M96 158Q78 196 88 216Q98 226 128 226Q158 226 168 216Q178 196 156 158Z', WHITE, '#dccaf0') +
    path('M76 66Q66 34 80 32Q98 40 100 62ZM168 66Q178 34 164 32Q146 40 144 62Z', WHITE, 5) +
    solid(
      'M122 54Q180 56 178 110Q176 134 166 150Q158 174 122 174Q86 174 78 150Q68 134 66 110Q64 56 122 54Z',
      WHITE,
      '#dccaf0',
      oval(122, 162, 52, 32, '#ffd3e2', 0) +
        oval(104, 140, 4, 5, '#d07a9c', 0) +
        oval(140, 140, 4, 5, '#d07a9c', 0),
    ) +
    limb('M104 62Q96 70 92 82M122 58Q112 66 110 76', '#ff7fb0', 10) +
    solid(
      'M110 58L124 6L138 58Q124 66 110 58Z',
      '#ffd65c',
      '#e09a2b',
      line('M112 48L134 40M116 34L130 28', 4, '#e09a2b'),
    ),
}

export const hamster: Character = {
  eyes: [128, 108, 26, 1],
  mouth: [128, 140, 0.8],
  skin: '#f4b564',
  top: [128, 58, 1.05],
  neck: [128, 166],
  belly: [128, 186],
  shoulders: [
    [88, 168],
    [168, 168],
  ],
  arm: { colour: '#f7c078', width: 12, hand: '#ffc9bd' },
  hips: [
    [104, 220],
    [152, 220],
  ],
  foot: '#ffc9bd',
  behind: ({ swing }) =>
    [-1, 1]
      .map((side) =>
        at(
          { x: 128 + side * 50, y: 66, turn: side * 5 * swing },
          solid(round(0, 0, 20), '#f7c078', '#d88d3c', oval(0, 3, 11, 11, '#ffa99d', 0)),
        ),
      )
      .join(''),
  body: ({ stuffed }) => {
    const wide = 60 + 26 * stuffed
    return solid(
      `M128 56Q172 56 184 104Q${128 + wide + 8} 126 ${128 + wide} 152Q204 192 184 216Q168 228 128 228Q88 228 72 216Q52 192 ${128 - wide} 152Q${128 - wide - 8} 126 72 104Q84 56 128 56Z`,
      '#f7c078',
      '#d88d3c',
      oval(128, 198, 44, 42, '#fff6e6', 0) +
        oval(128 - wide * 0.62, 142, 22 + 12 * stuffed, 20 + 6 * stuffed, '#fff6e6', 0) +
        oval(128 + wide * 0.62, 142, 22 + 12 * stuffed, 20 + 6 * stuffed, '#fff6e6', 0) +
        oval(128, 136, 20, 16, '#fff6e6', 0) +
        path('M122 52h12l-2 34h-8Z', '#d88d3c', 0),
    )
  },
  front: () => oval(128, 126, 6, 4.5, '#ff7f8c', 3.5) + path('M123 146h5v8h-5ZM128 146h5v8h-5Z', WHITE, 2.5),
}

export const raccoon: Character = {
  eyes: [128, 104, 29, 0.95],
  mouth: [128, 138, 0.85],
  skin: '#5f5a70',
  ink: '#f3f0fa',
  top: [128, 54, 1.1],
  neck: [128, 154],
  belly: [128, 190],
  shoulders: [
    [92, 170],
    [164, 170],
  ],
  arm: { colour: '#7d8094', width: 14, hand: '#3f3b4c' },
  hips: [
    [106, 218],
    [150, 218],
  ],
  foot: '#3f3b4c',
  behind: ({ swing }) => {
    const tail = `M164 208Q232 214 ${222 + 8 * swing} 156Q${214 + 10 * swing} 134 ${222 + 10 * swing} 118`
    return (
      limb(tail, '#8b8ea3', 24) +
      `<path d="${tail}" fill="none" stroke="#3f3b4c" stroke-width="24" stroke-dasharray="12 15"/>`
    )
  },
  body: () =>
    solid(
      'M88 158Q68 218 100 226H156Q188 218 168 158Z',
      '#8b8ea3',
      '#62647a',
      oval(128, 198, 26, 32, '#d5d7e2', 0),
    ) +
    solid(
      'M66 36Q72 24 92 34Q104 42 108 56Q128 50 148 56Q152 42 164 34Q184 24 190 36Q194 56 182 76Q192 90 216 118Q200 124 198 134Q184 156 128 158Q72 156 58 134Q56 124 40 118Q64 90 74 76Q62 56 66 36Z',
      '#8b8ea3',
      '#62647a',
      path('M76 42Q88 38 96 58L82 66ZM180 42Q168 38 160 58L174 66Z', '#e7e3ee', 0) +
        path(
          'M50 116Q84 72 116 92Q128 100 140 92Q172 72 206 116Q172 134 148 122Q128 110 108 122Q84 134 50 116Z',
          '#3f3b4c',
          0,
        ) +
        path('M74 86Q96 66 118 84M182 86Q160 66 138 84', 'none', 0) +
        line('M78 82Q98 68 114 82M178 82Q158 68 142 82', 7, '#eef0f6') +
        oval(128, 140, 28, 20, '#eef0f6', 0),
    ),
  front: () =>
    path('M118 120Q128 114 138 120Q136 132 128 133Q120 132 118 120Z', '#2e2340', 3) +
    oval(125, 121, 2.5, 2, '#9a93ad', 0),
}

export const capybara: Character = {
  eyes: [128, 92, 42, 0.8],
  mouth: [128, 148, 0.9],
  skin: '#a9713f',
  top: [128, 48, 1.05],
  neck: [128, 174],
  belly: [128, 196],
  shoulders: [
    [84, 184],
    [172, 184],
  ],
  arm: { colour: '#b07845', width: 15, hand: '#6b4326' },
  hips: [
    [100, 220],
    [156, 220],
  ],
  foot: '#6b4326',
  behind: ({ swing }) =>
    [-1, 1]
      .map((side) =>
        at(
          { x: 128 + side * 48, y: 56, turn: side * (18 + 8 * swing) },
          solid(round(0, 0, 12, 17), '#9a6436', '#6f4322', oval(0, 2, 5, 9, '#6b4326', 0)),
        ),
      )
      .join(''),
  body: () =>
    solid(
      'M82 166Q50 196 58 216Q66 228 128 228Q190 228 198 216Q206 196 174 166Z',
      '#b98250',
      '#8b5a30',
      line('M74 204l8 6M180 200l8 8M96 216l7 4', 4, '#8b5a30'),
    ) +
    solid(
      'M92 50Q128 42 164 50Q182 58 184 96Q190 112 188 142Q186 176 128 178Q70 176 68 142Q66 112 72 96Q74 58 92 50Z',
      '#c48c58',
      '#93602f',
      path('M84 122Q128 96 172 122Q186 176 128 180Q70 176 84 122Z', '#a46f41', 0) +
        line('M104 58l4 8M120 54l2 9M138 54l2 9', 4, '#93602f'),
    ),
  front: () =>
    oval(110, 122, 7, 5, '#4a2c1a', 0) + oval(146, 122, 7, 5, '#4a2c1a', 0) + line('M128 132V142', 4),
}
