// What a face can say. An eye is drawn around (0, 0), about 26 wide; `side` is -1 for the left one, 1 for the right one.
import { at, INK, line, oval, path, WHITE, type Point } from './shapes.ts'
import { wave } from './time.ts'

/**
 * look is a factor, not a distance: the eye functions multiply it by their own reach. skin is used
 * for lids, and ink for strokes that have to show up on the fur.
 */
type Gaze = { side: number; look: Point; time: number; skin: string; ink: string }

/**
 * The highlights lie in the same group as the dark oval, so they move and scale with it.
 */
const pupil = (x: number, y: number, size = 1) =>
  at(
    { x, y, size },
    oval(0, 0, 7, 8.5, INK, 0) + oval(2.5, -3, 2.8, 3, WHITE, 0) + oval(-2, 3.5, 1.5, 1.5, WHITE, 0),
  )
/**
 * size changes the pupil, not the white. A look of 1 moves the pupil by 5, so its edge reaches 12
 * of 12.5 sideways and 13.5 of 14 downwards. Larger values would push it over the rim.
 */
const ball = ([x, y]: Point, size = 1) => oval(0, 0, 12.5, 14, WHITE, 4) + pupil(x * 5, y * 5, size)
const heart = 'M0 12C-22 -3 -12 -17 0 -7C12 -17 22 -3 0 12Z'
const star = 'M0 -14L4 -5L14 -4L6 3L9 13L0 7L-9 13L-6 3L-14 -4L-4 -5Z'

/**
 * Each entry draws one eye, and faceOf calls it once for each side. The names are also the values
 * that Face accepts.
 */
export const eyes = {
  /** On dark fur a pupil alone can't be seen. */
  dot: ({ look, ink }) => (ink === INK ? pupil(look[0] * 4, look[1] * 4, 1.2) : ball(look)),
  open: ({ look }) => ball(look),
  happy: ({ ink }) => line('M-11 5Q0 -14 11 5', 5.5, ink),
  shut: ({ ink }) => line('M-11 -2Q0 10 11 -2', 5.5, ink),
  // The two chevrons are written out separately, so that both point towards the nose.
  tight: ({ side, ink }) => line(side < 0 ? 'M-9 -8L8 0L-9 8' : 'M9 -8L-8 0L9 8', 5.5, ink),
  heart: ({ time }) => at({ size: 1.15 + 0.2 * wave(time, 2) }, path(heart, '#f0385f', 4)),
  star: ({ time }) =>
    at({ size: 1.15 + 0.12 * wave(time, 2), turn: 8 * wave(time) }, path(star, '#ffd23e', 3.5)),
  // The small pupil trembles sideways by 0.8 times a quick wave, on top of the look.
  tiny: ({ look: [x, y], time }) =>
    oval(0, 0, 14.5, 16, WHITE, 4) + oval(x * 5 + 0.8 * wave(time, 6), y * 5, 3.4, 3.8, INK, 0),
  // The upper half of the white is covered with skin, drawn last so that it cuts off the pupil
  // too. The pupil sits 3 lower to remain visible.
  bored: ({ look: [x, y], skin }) =>
    oval(0, 0, 12.5, 13, WHITE, 4) +
    pupil(x * 5, 3 + y * 2, 0.85) +
    path('M-12.5 0A12.5 13 0 0 1 12.5 0Z', skin, 4),
  // Only the lid is mirrored. The ball stays outside that group, or the two eyes would look in
  // opposite directions.
  angry: ({ side, look, skin }) =>
    ball(look, 0.85) +
    at({ wide: side }, path('M-16 -1L13 -17L10 -21L-15 -18Z', skin, 0) + line('M-16 -1L14 -14', 6)),
  // Only the sideways part of look is used, and it moves just the upper highlight.
  wet: ({ look: [x], time }) =>
    oval(0, 0, 14, 15.5, INK, 4) +
    oval(4 + x * 2, -5, 5.5, 6, WHITE, 0) +
    oval(-3, 7 + wave(time, 2), 6.5, 4, '#8fd6ff', 0),
  // The right eye closes while the left one stays open, with the same choice between pupil and
  // ball as in dot.
  wink: ({ side, look, ink }) =>
    side > 0
      ? line('M-11 3Q0 -11 11 3', 5.5, ink)
      : ink === INK
        ? pupil(look[0] * 4, look[1] * 4, 1.25)
        : ball(look),
  // One full turn in a loop, with the two spirals going opposite ways.
  dizzy: ({ time, side, ink }) =>
    at({ turn: 360 * time * side }, line('M0 0q5 -4 5 2q-2 8 -9 4q-7 -8 2 -14q13 -3 14 9', 3.8, ink)),
  dead: ({ ink }) => line('M-8 -8L8 8M8 -8L-8 8', 5.5, ink),
} satisfies Record<string, (gaze: Gaze) => string>

const inside = '#8d2346'
const tongue = '#ff7d92'

/**
 * Mouths are centred on (0, 0) and know nothing of the character; faceOf moves and scales them.
 */
export const mouths = {
  smile: () => line('M-13 -2Q0 12 13 -2', 5),
  grin: () =>
    path('M-19 -4Q0 2 19 -4Q17 19 0 19Q-17 19 -19 -4Z', inside, 4.5) +
    path('M-9 14Q0 6 9 14Q5 18 0 18Q-5 18 -9 14Z', tongue, 0),
  laugh: (time) =>
    at(
      { tall: 1.1 + 0.15 * wave(time, 4) },
      path('M-21 -6Q0 0 21 -6Q20 23 0 23Q-20 23 -21 -6Z', inside, 4.5) +
        path('M-17 -4Q0 1 17 -4L16 2Q0 6 -16 2Z', WHITE, 0) +
        path('M-10 17Q0 8 10 17Q6 22 0 22Q-6 22 -10 17Z', tongue, 0),
    ),
  sad: () => line('M-12 6Q0 -8 12 6', 5),
  // Only the first control point moves. Each T mirrors the one before it, so the rest of the line
  // follows: with a swing of 3 the control heights are -2, 6 and -2.
  wobble: (time) => {
    const swing = 3 * wave(time, 3)
    return line(`M-15 2Q-9 ${-5 + swing} -4 2T6 2T15 2`, 5)
  },
  o: (time) => oval(0, 3, 6.5, 8 + wave(time), inside, 4.5),
  flat: () => line('M-10 2H10', 5),
  slant: () => line('M-11 4L11 -1', 5),
  smirk: () => line('M-10 3Q4 8 13 -5', 5),
  teeth: (time) =>
    at(
      { x: 1.2 * wave(time, 6) },
      path('M-17 -4H17Q20 4 17 11H-17Q-20 4 -17 -4Z', WHITE, 4.5) +
        line('M-17 3.5H17M-8 -4V11M0 -4V11M8 -4V11', 2.2),
    ),
  scream: (time) =>
    path(
      `M-14 -4Q0 -12 14 -4Q20 ${25 + 3 * wave(time, 5)} 0 ${27 + 3 * wave(time, 5)}Q-20 25 -14 -4Z`,
      inside,
      4.5,
    ) + path('M-8 19Q0 11 8 19Q5 25 0 25Q-5 25 -8 19Z', tongue, 0),
  tongue: () => path('M-1 3Q-1 18 6 18Q13 17 12 1Z', tongue, 4) + line('M-14 -2Q0 10 14 -2', 5),
  kiss: () => line('M-3 -6Q8 -5 0 1Q9 5 -3 8', 4.5),
  chew: (time) => at({ x: 4 * wave(time, 3), y: 2 }, line('M-9 0Q-4 6 0 0Q4 6 9 0', 5)),
  cat: () => line('M-13 0Q-7 9 0 0Q7 9 13 0', 5),
  whistle: (time) => oval(2, 2, 4.5, 4.5 + wave(time, 2), inside, 4),
  none: () => '',
} satisfies Record<string, (time: number) => string>

/** Drawn over the left eye, and mirrored over the right one. */
export const brows = {
  // The path is written for side 1, where negative x is the nose side, and side -1 flips it.
  angry: (side, ink) => at({ wide: side }, line('M-12 -17L11 -26', 6, ink)),
  sad: (side, ink) => at({ wide: side }, line('M-11 -29Q1 -28 11 -20', 5.5, ink)),
  up: (side, ink) => at({ wide: side }, line('M-11 -25Q0 -34 11 -26', 5.5, ink)),
  // This one isn't mirrored: the left brow lies nearly flat and the right one is raised.
  one: (side, ink) => line(side < 0 ? 'M-11 -19L11 -18' : 'M-11 -27Q2 -36 12 -25', 5.5, ink),
  none: () => '',
} satisfies Record<string, (side: number, ink: string) => string>

export type Face = {
  eyes?: keyof typeof eyes
  mouth?: keyof typeof mouths
  brows?: keyof typeof brows
  look?: Point
  blush?: boolean
}

/** Open eyes blink once in a loop. */
const blinks = (kind: keyof typeof eyes, time: number) =>
  ['dot', 'open', 'bored'].includes(kind) && time > 0.62 && time < 0.69

/**
 * A pose supplies the expression and a character the measurements. Missing parts get defaults, so
 * an empty Face gives dot eyes and a smile.
 */
export function faceOf(
  { eyes: kind = 'dot', mouth = 'smile', brows: brow = 'none', look = [0, 0], blush }: Face,
  {
    eyes: [x, y, half, size = 1],
    mouth: [mouthX, mouthY, mouthSize = 1],
    skin,
    ink = INK,
    drawn,
    blushes,
  }: Features,
  time: number,
) {
  // A blink replaces the eye between 0.62 and 0.69 of the loop, for dot, open and bored only. The
  // open eye of a wink therefore doesn't blink.
  const eye = blinks(kind, time) ? eyes.shut : eyes[kind]
  // The brow shares the group of its eye and scales with it. For the ghost the eyes land at 128 -
  // 25 = 103 and 128 + 25 = 153.
  const pair = [-1, 1].map((side) =>
    at({ x: x + side * half, y, size }, eye({ side, look, time, skin, ink }) + brows[brow](side, ink)),
  )
  // Without a set distance the cheeks follow the eyes: for the ghost 25 + 17 * 1.12, about 44 from
  // the middle.
  const cheeks = blush
    ? [-1, 1].map((side) =>
        oval(x + side * (blushes ?? half + 17 * size), y + 18 * size, 9, 5.5, '#ff6f88', 0),
      )
    : []
  // Cheeks go below the eyes. A mouth of the character's own wins, and the shared one steps in
  // only if that function is missing; an empty string would be kept.
  return (
    (cheeks.length ? `<g opacity=".6">${cheeks.join('')}</g>` : '') +
    pair.join('') +
    at({ x: mouthX, y: mouthY, size: mouthSize }, drawn?.[mouth]?.(time) ?? mouths[mouth](time))
  )
}

export type Features = {
  /** Middle between the eyes, half the way from one to the other, and how large they are. */
  eyes: readonly [x: number, y: number, half: number, size?: number]
  mouth: readonly [x: number, y: number, size?: number]
  /** Colour of the lids. */
  skin: string
  /** Of lines around the eyes, where the fur is dark. */
  ink?: string
  /** How far from the middle a blush is, if the face is narrow. */
  blushes?: number
  /** Mouths that look different here, as those of a bill. */
  drawn?: Partial<Record<keyof typeof mouths, (time: number) => string>>
}
