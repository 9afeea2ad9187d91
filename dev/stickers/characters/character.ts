import type { Features } from '../faces.ts'
import type { Point } from '../shapes.ts'

/** What moves a body on its own: ears, tails and wings follow late. */
export type Motion = { time: number; swing: number; stuffed: number }

/** Everybody stands on y = 230 in the middle of 256, about 190 tall. */
export type Character = Features & {
  /** Top of the head, where hats sit, and how wide they are there. */
  top: readonly [x: number, y: number, size?: number]
  /** Where letters may stand, if ears or a horn are higher than that. */
  highest?: number
  neck: Point
  belly: Point
  shoulders: readonly [left: Point, right: Point]
  arm: { colour: string; width: number; hand?: string }
  /** Where the legs begin; nobody without them walks. */
  hips?: readonly [left: Point, right: Point]
  foot?: string
  behind?: (motion: Motion) => string
  body: (motion: Motion) => string
  /** Whatever lies over the face: a nose, whiskers. */
  front?: (motion: Motion) => string
}
