// How an emoji without a film of its own moves: once, and back to where it stood.
export type Motion = 'sway' | 'bounce' | 'float' | 'pulse'

const DURATION_MS = 1800
const OFFSETS = [0, 0.18, 0.36, 0.54, 0.72, 0.86, 1]
const STILL = [0, 0, 0, 0, 0, 0, 0]
const BREATH = [1, 1.025, 1, 1.015, 1, 1, 1]

/** `shift` in percent of the emoji's height, `turn` in degrees. */
const motions: Record<Motion, { shift: number[]; turn: number[]; scale: number[] }> = {
  sway: { shift: STILL, turn: [0, -7, 6, -4, 2, -1, 0], scale: BREATH },
  bounce: { shift: [0, -5.5, 0, -3, 0, -1.2, 0], turn: STILL, scale: BREATH },
  float: { shift: [0, -2.5, -4, -2.5, -1, 0, 0], turn: STILL, scale: BREATH },
  pulse: { shift: STILL, turn: STILL, scale: [1, 1.06, 1, 1.035, 1, 1.015, 1] },
}

export function move(element: Element, motion: Motion): Animation {
  const { shift, turn, scale } = motions[motion]
  const frames = OFFSETS.map((offset, at) => ({
    offset,
    transform: `translateY(${shift[at]}%) rotate(${turn[at]}deg) scale(${scale[at]})`,
  }))
  return element.animate(frames, DURATION_MS)
}
