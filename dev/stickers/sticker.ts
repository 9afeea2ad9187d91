// What a sticker is made of, and how all of it becomes one moving drawing.
import type { Character } from './characters/index.ts'
import { backdrops, effects, type EffectName } from './effects.ts'
import type { Drawing } from './frames.ts'
import { figure } from './figure.ts'
import { poses, quick, type Pose, type PoseName } from './poses.ts'
import { costumes, props, type CostumeName, type PropName } from './props/index.ts'
import { scenes, type Scene, type SceneName } from './scenes/index.ts'
import { at, box, text } from './shapes.ts'
import { wave } from './time.ts'

type Moved<Thing> = Thing | ((time: number) => Thing)

/**
 * The pose fields on a sticker override those of its named pose. Leaving out x and y means that
 * only the pose and moves can shift the figure.
 */
export type Sticker = Omit<Pose, 'x' | 'y'> & {
  name: string
  /** More words to find it by. */
  search?: string
  pose: PoseName
  /** In one hand, in the other, in both, or standing beside. */
  holds?: PropName
  holdsLeft?: PropName
  carries?: PropName
  beside?: PropName
  wears?: CostumeName | readonly CostumeName[]
  scene?: SceneName
  air?: EffectName | readonly EffectName[]
  /** Large letters above. */
  says?: string
  /** Words on a board in both hands. */
  sign?: string
  /** The moment that shows best what it is, for lists. */
  poster?: number
  /** Movement that only this one has. */
  moves?: (time: number) => Pose
  /** Whatever else is to be seen, behind and in front. */
  behind?: Moved<string>
  front?: Moved<string>
}

/**
 * The casts are needed because Array.isArray does not narrow a readonly array out of the union.
 */
const listOf = <One>(some: One | readonly One[] | undefined): readonly One[] =>
  some === undefined ? [] : Array.isArray(some) ? (some as readonly One[]) : [some as One]

const now = (drawing: Moved<string> | undefined, time: number): string =>
  typeof drawing === 'function' ? drawing(time) : (drawing ?? '')

const LETTERS = ['#ffd23e', '#ff6b8f', '#6fc3ff', '#8fe08a', '#c9a6ff']

function lettering(words: string, [x, y]: readonly [number, number], time: number) {
  const lines = words.split('\n')
  const longest = Math.max(...lines.map(({ length }) => length))
  // The longest line sets one size for all: 10 letters give 33, while 4 would give 82.5 and are
  // held at 74. The last line sits at y and earlier ones stack above it.
  const size = Math.min(74, 330 / longest)
  const colour = LETTERS[words.length % LETTERS.length]
  return lines
    .map((line, index) =>
      at(
        {
          x,
          y: y - (lines.length - 1 - index) * size * 0.95,
          turn: 2.5 * wave(time),
          size: 1 + 0.035 * wave(time, 2),
        },
        text(line, size, colour),
      ),
    )
    .join('')
}

function board(words: string) {
  const lines = words.split('\n')
  // Shrinks the words to fit the board's width of 116: 2 letters stay at 36, 8 letters get 14.
  const size = Math.min(36, 112 / Math.max(...lines.map(({ length }) => length)))
  const height = 22 + lines.length * size
  return (
    box(-58, -height / 2 - 4, 116, height, '#fffdf4', 6, 5.5) +
    lines
      .map((line, index) =>
        at({ y: (index - lines.length / 2 + 0.86) * size - 5 }, text(line, size, '#e2424f', 0)),
      )
      .join('')
  )
}

/**
 * Each costume names the spot it sits on, and later ones cover earlier ones. Glasses and the like
 * scale with the eyes, where 25 means full size, but never go below 0.8.
 */
function worn(who: Character, names: readonly CostumeName[], time: number) {
  const spots = {
    top: [who.top[0], who.top[1], who.top[2] ?? 1],
    eyes: [who.eyes[0], who.eyes[1], Math.max(0.8, who.eyes[2] / 25)],
    neck: [who.neck[0], who.neck[1], 1],
  } as const
  return names
    .map((name) => {
      const { on, draw } = costumes[name]
      const [x, y, size] = spots[on]
      return at({ x, y, size }, now(draw, time))
    })
    .join('')
}

/** In frames, and milliseconds for each. Whoever sleeps breathes slowly. */
export const tempoOf = ({ pose }: Sticker) =>
  quick.has(pose) ? { frames: 16, ms: 65 } : { frames: 20, ms: 100 }

/**
 * Looks up what does not depend on time once, then returns a function that draws the whole picture
 * for any moment.
 */
export function drawingOf(who: Character, sticker: Sticker): Drawing {
  const {
    pose,
    holds,
    holdsLeft,
    carries,
    beside,
    wears,
    scene,
    air,
    says,
    sign,
    moves,
    behind,
    front,
    ...own
  } = sticker
  const held = (name: PropName | undefined, time: number) => (name ? now(props[name], time) : '')
  const around = listOf(air)
  const stage: Scene = scene ? scenes[scene] : {}
  const hasHat = listOf(wears).some((name) => costumes[name].on === 'top')
  const size = stage.size ?? 1

  return (time) => {
    // These three describe the sticker and not the figure, so they are taken out before the rest
    // is spread into the pose.
    const { name: _, search: __, poster: ___, ...looks } = own
    // Later spreads win: the named pose, then the sticker's fixed looks, then its own movement.
    // Without moves the last one adds nothing.
    const posed: Pose = { ...poses[pose](time), ...looks, ...moves?.(time) }
    // Something beside pushes the figure 34 to the left to make room. Since y grows downwards,
    // subtracting up raises the figure.
    const shifted = { ...posed, x: (posed.x ?? 0) - (beside ? 34 : 0), y: (posed.y ?? 0) - (stage.up ?? 0) }
    const body = figure(
      who,
      shifted,
      {
        right: held(holds, time),
        left: at({ wide: -1 }, held(holdsLeft, time)),
        both: sign ? board(sign) : held(carries, time),
        worn: worn(who, listOf(wears), time),
      },
      time,
      stage.sits,
    )
    // Scales around (128, 232), so the feet stay on the ground: at 0.8 the shift is 46.4, and 232
    // * 0.8 + 46.4 is 232 again.
    const standing =
      size === 1
        ? body
        : `<g transform="translate(${128 * (1 - size)} ${232 * (1 - size)}) scale(${size})">${body}</g>`
    const turn = ((posed.turn ?? 0) * Math.PI) / 180
    /** Where a part of the head is now. What floats around it stays upright. */
    const headAt = ([x, y]: readonly [x: number, y: number, ...unknown[]]) => {
      // Offsets are measured from the ground point and then rotated about it. A head 200 above it,
      // turned by 90 degrees, ends up 200 to the right at ground level. Changes to the scaling
      // above have to be repeated here, or effects drift off the head.
      const [right, down] = [(x - 128) * size, (y - 232) * size * (posed.tall ?? 1)]
      return {
        x: 128 + shifted.x * size + right * Math.cos(turn) - down * Math.sin(turn),
        y: 232 + shifted.y * size + right * Math.sin(turn) + down * Math.cos(turn),
      }
    }
    // Called twice, with true and false, so each effect lands either behind everything or in front
    // of the scene.
    const feelings = (back: boolean) =>
      around
        .filter((name) => backdrops.has(name) === back)
        .map((name) => at(headAt(name === 'tears' ? who.eyes : who.top), effects[name](time)))
        .join('')
    // The order of joining is the order of stacking, from back to front. The letters go 12 above
    // the character's highest point, raised further by the scene's up and by 26 for a hat.
    return (
      feelings(true) +
      now(stage.behind, time) +
      now(behind, time) +
      standing +
      (beside ? at({ x: 226, y: 178, size: 1.35 }, held(beside, time)) : '') +
      now(stage.front, time) +
      now(front, time) +
      feelings(false) +
      (says
        ? lettering(says, [128, (who.highest ?? who.top[1]) - 12 - (stage.up ?? 0) - (hasHat ? 26 : 0)], time)
        : '')
    )
  }
}
