// A sticker is a loop: time runs from 0 to 1 and begins anew.
const TURN = 2 * Math.PI

export const wave = (time: number, times = 1, late = 0) => Math.sin(TURN * (times * time - late))

/** Up and down like a ball: 0 on the ground, 1 at the top. */
export const bounce = (time: number, times = 1) => Math.abs(Math.sin(Math.PI * times * time))

/** How far one of several things is that follow each other all the time. */
export const following = (time: number, index: number, count: number) => (time + index / count) % 1

/** There and gone: 0 at both ends. */
export const fade = (way: number) => Math.sin(Math.PI * way)

export type Key = readonly [time: number, value: number]

/** Goes from one value to the next, easing in and out. */
export function keys(time: number, ...steps: Key[]) {
  const next = steps.findIndex(([when]) => when > time)
  if (next === 0) return steps[0][1]
  if (next < 0) return steps.at(-1)![1]
  const [[from, before], [to, after]] = [steps[next - 1], steps[next]]
  const way = (time - from) / (to - from)
  return before + (after - before) * way * way * (3 - 2 * way)
}
