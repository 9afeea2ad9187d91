/*
 * Defines six characters as records of anchor points plus functions that return SVG markup.
 * figure.ts reads the anchors to place the face, arms and legs, and calls behind, body and front
 * with the current motion; behind and body are painted before the face, front after it.
 * Coordinates are absolute, with x = 128 as the middle and y = 232 as the ground, while parts that
 * swing are drawn around (0, 0) and put in place by at. Duck and penguin share one set of bill
 * shapes, which faces.ts prefers to its usual mouths. Anchors and outlines aren't linked, so move
 * them together.
 */
import { at, limb, line, oval, path, round, solid, WHITE } from '../shapes.ts'
import { wave } from '../time.ts'
import type { Character } from './character.ts'

/**
 * It has no hips, so figure gives it neither legs nor feet and the hem is its lower edge.
 */
export const ghost: Character = {
  eyes: [128, 104, 25, 1.12],
  mouth: [128, 138],
  skin: '#d8dcff',
  top: [128, 44, 1.05],
  neck: [128, 158],
  belly: [128, 172],
  shoulders: [
    [74, 146],
    [182, 146],
  ],
  arm: { colour: '#f4f5ff', width: 17 },
  body: ({ time }) => {
    // Four offsets a quarter of a phase apart, so the ripple travels along the hem instead of
    // lifting it all at once.
    const hem = [0, 1, 2, 3].map((index) => 6 * wave(time, 1, index / 4))
    // The outline starts and ends at 62, 212 + hem[0]. Both ends have to use the same offset, or
    // the closing Z would draw a visible step. The head has fixed numbers and stays still.
    return solid(
      `M62 ${212 + hem[0]}Q58 150 62 106Q68 40 128 40Q188 40 194 106Q198 150 ${206 + hem[3]} ${208 + hem[2]}Q${196 + hem[3]} 232 176 ${214 + hem[3]}Q160 ${200 + hem[2]} 148 ${218 + hem[2]}Q134 ${236 + hem[2]} 116 ${216 + hem[1]}Q102 ${202 + hem[1]} 90 ${220 + hem[0]}Q72 ${234 + hem[0]} 62 ${212 + hem[0]}Z`,
      '#f8f8ff',
      '#c3c7f5',
      '',
      13,
    )
  },
}

/**
 * An opening of 0 is falsy and picks the closed lower half. Any other number draws the red gape
 * with the lower bill inside it: at 4 the gape reaches down to 26 and the lower bill to 24. The
 * upper bill comes last in both cases, so it covers the seam.
 */
const bill = (open: number, colour = '#ff9a2e') =>
  (open
    ? path(
        `M-22 0Q0 ${14 + open * 2} 22 0Q18 ${20 + open} 0 ${22 + open}Q-18 ${20 + open} -22 0Z`,
        '#a32f3f',
        4.5,
      ) +
      path(
        `M-14 ${11 + open}Q0 ${4 + open} 14 ${11 + open}Q8 ${20 + open} 0 ${20 + open}Q-8 ${20 + open} -14 ${11 + open}Z`,
        colour,
        3.5,
      )
    : path('M-20 3Q0 20 20 3Z', '#e07a17', 4.5)) +
  path('M0 -12Q12 -12 20 -3Q34 4 26 8Q12 13 0 9Q-12 13 -26 8Q-34 4 -20 -3Q-12 -12 0 -12Z', colour, 4.5) +
  line('M-5 -5v2M5 -5v2', 3)
/**
 * Left out, the colour stays undefined and bill falls back to its own default. There is no entry
 * for none, so faceOf uses the shared empty mouth for it.
 */
const billMouths = (colour?: string) => ({
  smile: () => bill(0, colour),
  flat: () => bill(0, colour),
  cat: () => bill(0, colour),
  smirk: () => at({ turn: -7 }, bill(0, colour)),
  slant: () => at({ turn: 8 }, bill(0, colour)),
  sad: () => at({ tall: 0.85 }, bill(0, colour)),
  kiss: () => at({ wide: 0.7 }, bill(0, colour)),
  // Where the wave reaches -1 the opening is exactly 0 and the bill shuts completely. In laugh the
  // same wave gives 4, so that bill stays open.
  chew: (time: number) => bill(4 + 4 * wave(time, 3), colour),
  whistle: () => at({ wide: 0.7 }, bill(2, colour)),
  grin: () => bill(4, colour),
  laugh: (time: number) => bill(9 + 5 * wave(time, 4), colour),
  o: () => bill(3, colour),
  scream: (time: number) => bill(14 + 3 * wave(time, 5), colour),
  wobble: (time: number) => at({ turn: 3 * wave(time, 5) }, bill(1, colour)),
  teeth: (time: number) => at({ x: wave(time, 6) }, bill(0, colour)),
  tongue: () => bill(6, colour),
})

/** Only ever seen in a tie. */
export const duck: Character = {
  highest: 34,
  eyes: [128, 88, 22, 0.95],
  mouth: [128, 114, 1.15],
  skin: '#ffe27a',
  top: [128, 42, 0.95],
  neck: [128, 146],
  belly: [128, 184],
  shoulders: [
    [82, 166],
    [174, 166],
  ],
  arm: { colour: '#ffe680', width: 15 },
  hips: [
    [108, 218],
    [148, 218],
  ],
  foot: '#ff9a2e',
  drawn: billMouths(),
  // The tail is drawn around its root, so it wags about 178, 190 and stays attached to the body.
  behind: ({ swing }) =>
    at(
      { x: 178, y: 190, turn: 8 * swing },
      solid('M-14 14Q10 16 34 -18Q20 -16 18 -22Q-2 -22 -14 -6Z', '#ffe680', '#eab53c'),
    ),
  // The feathers come first, so that the body covers their roots. Only the tips and the bends
  // follow the swing.
  body: ({ swing }) =>
    line(
      `M124 46Q118 ${28 + 2 * swing} ${108 + 4 * swing} 30M130 46Q134 ${24 + 2 * swing} ${146 + 4 * swing} 26`,
      6,
    ) +
    solid(
      'M128 44Q176 46 174 92Q172 118 160 130Q196 152 194 190Q190 226 128 226Q66 226 62 190Q60 152 96 130Q84 118 82 92Q80 46 128 44Z',
      '#ffe680',
      '#eab53c',
      oval(128, 196, 36, 30, '#fff5c4', 0),
    ) +
    path('M98 136Q128 150 158 136L152 152Q128 160 104 152Z', WHITE, 4.5),
  // Drawn after body and face, but figure adds the arms later, so a hand can pass over the tie.
  // The turn is around y = 150, the upper end of the tie, which therefore hardly moves while the
  // lower end swings.
  front: ({ swing }) =>
    at(
      { x: 128, y: 150, turn: 4 * swing },
      path('M-8 0H8L5 12L12 44L0 56L-12 44L-5 12Z', '#d6384b', 4.5) +
        line('M-8 26L8 18M-9 40L10 32', 3.5, '#ff8f9a'),
    ),
}

/**
 * The mouth size of 0.62 shrinks the whole bill, where the duck enlarges the same shapes by 1.15.
 */
export const penguin: Character = {
  highest: 36,
  eyes: [128, 96, 21, 0.95],
  mouth: [128, 116, 0.62],
  skin: '#eef3fb',
  top: [128, 44, 1],
  neck: [128, 146],
  belly: [128, 182],
  shoulders: [
    [72, 146],
    [184, 146],
  ],
  arm: { colour: '#31456f', width: 17 },
  hips: [
    [104, 220],
    [152, 220],
  ],
  foot: '#ffa63a',
  drawn: billMouths('#ffb03a'),
  // The two feathers swing by different amounts, 4 and 5, so they don't move as one stiff piece.
  body: ({ swing }) =>
    line(`M128 46Q126 ${30 + 2 * swing} ${116 + 4 * swing} 28M132 46Q138 32 ${144 + 5 * swing} 32`, 6) +
    solid(
      'M128 42Q178 44 182 100Q206 150 194 198Q184 228 128 228Q72 228 62 198Q50 150 74 100Q78 44 128 42Z',
      '#3a5182',
      '#1f2f55',
      path(
        'M128 84Q142 58 162 76Q178 98 162 126Q184 160 172 200Q160 226 128 226Q96 226 84 200Q72 160 94 126Q78 98 94 76Q114 58 128 84Z',
        '#f7faff',
        0,
      ) +
        oval(94, 116, 8, 5, '#ffb8c0', 0) +
        oval(162, 116, 8, 5, '#ffb8c0', 0),
    ),
}

/**
 * The arm width also sets the legs, since figure takes the smaller of 12 and this width: here both
 * are 5.
 */
export const fly: Character = {
  highest: 34,
  eyes: [128, 98, 36, 1.25],
  mouth: [128, 134, 0.7],
  skin: '#8d2d4a',
  top: [128, 50, 1.05],
  neck: [128, 152],
  belly: [128, 182],
  shoulders: [
    [100, 162],
    [156, 162],
  ],
  arm: { colour: '#56627a', width: 5 },
  hips: [
    [112, 204],
    [144, 204],
  ],
  foot: '#56627a',
  // The inner at mirrors the wing and the outer one turns it. The turn is multiplied by side as
  // well, so both wings beat up and down together. The extra legs are added after the wings, and
  // the body then hides where they start.
  behind: ({ time }) =>
    [-1, 1]
      .map((side) =>
        at(
          { x: 128 + side * 24, y: 158, turn: side * (4 + 9 * wave(time, 10)) },
          at(
            { wide: side },
            `<g opacity=".88">${path('M0 0Q36 -56 84 -40Q108 -20 78 6Q40 28 0 10Z', '#d5f1ff', 4.5)}${line('M10 0Q44 -26 78 -26M12 4Q44 -4 74 -6', 3, '#94c9e6')}</g>`,
          ),
        ),
      )
      .join('') + line('M102 176L74 190L70 206M154 176L182 190L186 206', 7),
  // The order matters: the feelers go under the head, and the red eyes over it. They lie at x = 88
  // and 168, close to the eye anchors at 92 and 164, so the pupils from faceOf land on them.
  body: () =>
    solid(
      'M128 142Q162 144 164 176Q162 216 128 224Q94 216 92 176Q94 144 128 142Z',
      '#6d7d99',
      '#414d66',
      line('M92 176H164M96 194H160M106 210H150', 7, '#3c465c'),
    ) +
    line('M116 58Q108 36 94 34M140 58Q148 36 162 34', 5) +
    solid('M128 56Q172 58 174 104Q170 150 128 152Q86 150 82 104Q84 58 128 56Z', '#7d8ca8', '#4d5a75') +
    [-1, 1]
      .map((side) =>
        at(
          { x: 128 + side * 40, y: 98, turn: side * 8 },
          solid(
            round(0, 0, 36, 40),
            '#e2486a',
            '#9a2147',
            line('M-30 -16Q0 -30 30 -16M-34 0H34M-30 18Q0 30 30 18M-14 -36V36M14 -36V36', 1.6, '#c23257'),
          ),
        ),
      )
      .join(''),
}

export const frog: Character = {
  highest: 50,
  eyes: [128, 78, 40, 1.2],
  mouth: [128, 130, 1.5],
  skin: '#6dbb52',
  top: [128, 62, 1.1],
  neck: [128, 160],
  belly: [128, 184],
  shoulders: [
    [82, 168],
    [174, 168],
  ],
  arm: { colour: '#7cc95e', width: 12 },
  hips: [
    [92, 214],
    [164, 214],
  ],
  foot: '#7cc95e',
  // The folded hind legs use the darker green of the lids, which sets them apart from the body in
  // front of them.
  behind: () =>
    limb('M88 210Q44 214 46 186Q52 170 78 184M168 210Q212 214 210 186Q204 170 178 184', '#6dbb52', 15),
  // The trunk comes first because the head overlaps it, from y = 150 down to about 164.
  body: () =>
    solid(
      'M84 150Q66 196 84 216Q100 226 128 226Q156 226 172 216Q190 196 172 150Z',
      '#7cc95e',
      '#4b9440',
      oval(128, 198, 32, 34, '#f1f7c4', 0),
    ) +
    solid(
      'M88 48Q112 46 116 68Q128 66 140 68Q144 46 168 48Q198 52 196 84Q222 112 208 136Q188 164 128 164Q68 164 48 136Q34 112 60 84Q58 52 88 48Z',
      '#7cc95e',
      '#4b9440',
      path('M46 126Q128 156 210 126Q200 168 128 168Q56 168 46 126Z', '#f1f7c4', 0) +
        oval(66, 112, 11, 7, '#ff9f8f', 0) +
        oval(190, 112, 11, 7, '#ff9f8f', 0),
    ),
  front: () => line('M122 106v2M134 106v2', 4.5),
}

/**
 * Only the rim and the lower sides follow y; the crown is fixed, so the lid stretches downwards
 * rather than sliding. The ribs run from the rim to fixed points and stretch with it.
 */
const lidDownTo = (y: number) =>
  solid(
    `M44 ${y}Q128 ${y + 14} 212 ${y}Q222 ${y - 30} 204 104Q208 80 180 80Q170 56 146 64Q128 48 110 64Q86 56 76 80Q48 80 52 104Q34 ${y - 30} 44 ${y}Z`,
    '#ffabbd',
    '#d8607f',
    line(`M128 ${y}V70M100 ${y}L88 82M156 ${y}L168 82M72 ${y}L62 110M184 ${y}L194 110`, 6, '#ffd0da'),
  )

/** A pearl that lives in a shell and would rather stay there. */
export const shell: Character = {
  highest: 66,
  eyes: [128, 142, 20, 0.95],
  mouth: [128, 167, 0.8],
  skin: '#fbe9f3',
  top: [128, 106, 0.8],
  neck: [128, 190],
  belly: [128, 196],
  shoulders: [
    [84, 176],
    [172, 176],
  ],
  arm: { colour: '#fff2f8', width: 10 },
  // The hinge is at (0, 0), so the change of height leaves the foot of the open lid at y = 196 and
  // moves only its upper edge.
  behind: ({ swing }) =>
    at(
      { x: 128, y: 196, tall: 1 + 0.04 * swing },
      solid(
        'M0 0Q-62 -8 -84 -44Q-100 -76 -80 -92Q-76 -116 -52 -116Q-42 -140 -18 -132Q0 -148 18 -132Q42 -140 52 -116Q76 -116 80 -92Q100 -76 84 -44Q62 -8 0 0Z',
        '#ff9fb4',
        '#d8607f',
        line('M0 0L-72 -82M0 0L-42 -112M0 0V-134M0 0L42 -112M0 0L72 -82', 6, '#ffc6d2'),
      ) + oval(0, -28, 62, 34, '#7d3552', 0),
    ),
  body: () => solid(round(128, 150, 48, 46), '#fff4fa', '#e3c2e0', oval(108, 126, 9, 6, WHITE, 0)),
  // This is painted over the face, which is how the lid hides the pearl. At stuffed = 0 there is
  // no lid; at 0.5 its rim is at 138, and at 1 it is at 182, behind the lower shell. That half has
  // to come last to cover the rim.
  front: ({ stuffed }) =>
    (stuffed ? lidDownTo(94 + 88 * stuffed) : '') +
    solid(
      'M40 176Q54 188 70 178Q86 194 104 182Q128 198 152 182Q170 194 186 178Q202 188 216 176Q214 226 128 230Q42 226 40 176Z',
      '#ff9fb4',
      '#d8607f',
      line('M128 230V190M116 230L84 188M140 230L172 188M106 228L56 190M150 228L200 190', 6, '#ffc6d2'),
    ),
}
