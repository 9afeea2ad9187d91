import { at, path } from '../shapes.ts'
import { wave } from '../time.ts'

/** Something behind somebody, something in front, on the same ground at y = 232. */
export type Scene = {
  behind?: string | ((time: number) => string)
  front?: string | ((time: number) => string)
  /** How much higher somebody stands, or lower. */
  up?: number
  /** Smaller, where the place is what matters. */
  size?: number
  /** Nobody sees their legs. */
  sits?: true
}

export const flame = (x: number, y: number, size: number, time: number, late = 0) =>
  at(
    { x, y, size, tall: 1 + 0.18 * wave(time, 4, late), wide: 1 - 0.08 * wave(time, 4, late) },
    path(
      'M0 0Q-24 -8 -18 -30Q-12 -24 -9 -28Q-10 -48 4 -58Q4 -40 14 -34Q18 -30 18 -22Q26 -8 0 0Z',
      '#ff7a2e',
      4,
    ) + path('M0 -2Q-12 -8 -8 -20Q0 -24 3 -34Q12 -20 9 -10Q7 -3 0 -2Z', '#ffd23e', 0),
  )
