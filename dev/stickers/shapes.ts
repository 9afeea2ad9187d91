// What everything is drawn from: flat colours, one dark contour, and a shade along the lower right.
export const INK = '#2e2340'
export const WHITE = '#fff'

export type Point = readonly [x: number, y: number]

export const path = (d: string, fill: string, contour = 5, more = '') =>
  `<path d="${d}" fill="${fill}" stroke="${INK}" stroke-width="${contour}" stroke-linejoin="round" stroke-linecap="round" ${more}/>`

export const oval = (x: number, y: number, rx: number, ry: number, fill: string, contour = 5) =>
  `<ellipse cx="${x}" cy="${y}" rx="${rx}" ry="${ry}" fill="${fill}" ${contour ? `stroke="${INK}" stroke-width="${contour}"` : ''}/>`

export const box = (
  x: number,
  y: number,
  width: number,
  height: number,
  fill: string,
  round = 4,
  contour = 5,
) =>
  `<rect x="${x}" y="${y}" width="${width}" height="${height}" rx="${round}" fill="${fill}" ${contour ? `stroke="${INK}" stroke-width="${contour}"` : ''}/>`

export const line = (d: string, width = 5, colour = INK) =>
  `<path d="${d}" fill="none" stroke="${colour}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round"/>`

/** An arm, a leg, a tail: a line with a contour of its own. */
export const limb = (d: string, colour: string, width: number) => line(d, width + 9) + line(d, width, colour)

type Placed = {
  x?: number
  y?: number
  turn?: number
  size?: number
  wide?: number
  tall?: number
  /** What comes and goes grows and shrinks: half transparent things look dirty above a chat. */
  there?: number
}

export const at = (
  { x = 0, y = 0, turn = 0, size = 1, wide = 1, tall = 1, there = 1 }: Placed,
  content: string,
) => {
  const scale = size * Math.min(1, there)
  if (scale < 0.05) return ''
  return `<g transform="translate(${n(x)} ${n(y)}) rotate(${n(turn)}) scale(${n(scale * wide)} ${n(scale * tall)})">${content}</g>`
}

export const n = (value: number) => Math.round(value * 100) / 100

let clips = 0

/** A body: its outline filled, shaded, patterned by `marks` that end at its edge, and drawn around. */
export function solid(d: string, fill: string, shade: string, marks = '', depth = 10) {
  const id = `clip${(clips += 1)}`
  return `<clipPath id="${id}"><path d="${d}"/></clipPath><g clip-path="url(#${id})"><path d="${d}" fill="${fill}"/>${marks}<path transform="translate(${-depth} ${-depth * 0.8})" fill-rule="evenodd" d="M-400 -400H700V700H-400Z ${d}" fill="${shade}" opacity=".55"/></g>${path(d, 'none', 6)}`
}

/** An ellipse as a path, for `solid`. */
export const round = (x: number, y: number, rx: number, ry = rx) =>
  `M${n(x - rx)} ${n(y)}a${n(rx)} ${n(ry)} 0 1 1 ${n(2 * rx)} 0a${n(rx)} ${n(ry)} 0 1 1 ${n(-2 * rx)} 0Z`

export const text = (words: string, size: number, fill: string, contour = size / 5) =>
  `<text text-anchor="middle" font-family="Lilita One" font-size="${size}" fill="${fill}" stroke="${INK}" stroke-width="${contour}" stroke-linejoin="round" paint-order="stroke">${words}</text>`
