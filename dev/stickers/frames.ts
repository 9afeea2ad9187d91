// From drawings to files: each frame gets its white edge and all of them one picture that moves.
import { fileURLToPath } from 'node:url'
import { Resvg } from '@resvg/resvg-js'
import sharp from 'sharp'

const FONT = fileURLToPath(
  import.meta.resolve('@expo-google-fonts/lilita-one/400Regular/LilitaOne_400Regular.ttf'),
)
/** Drawings may leave their 256 × 256 on every side; the view closes in on what is there. */
const ROOM = { from: -80, size: 416 }
const MARGIN = 13
/** Of its width, how much the white edge takes. */
const EDGE = 46

type View = { x: number; y: number; size: number }

export function pixels(drawing: string, { x, y, size }: View, width: number) {
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="${x} ${y} ${size} ${size}" width="${width}" height="${width}">${drawing}</svg>`
  const fontFiles = svg.includes('<text') ? [FONT] : []
  return new Resvg(svg, { font: { loadSystemFonts: false, fontFiles } }).render().pixels
}

/** The smallest square that holds every frame with its edge. */
function viewOf(drawings: readonly string[]): View {
  const width = 104
  const unit = ROOM.size / width
  let [left, top, right, bottom] = [width, width, 0, 0]
  for (const drawing of drawings) {
    const seen = pixels(drawing, { x: ROOM.from, y: ROOM.from, size: ROOM.size }, width)
    for (let at = 0; at < width * width; at += 1) {
      if (seen[at * 4 + 3] < 24) continue
      const [x, y] = [at % width, Math.floor(at / width)]
      left = Math.min(left, x)
      right = Math.max(right, x + 1)
      top = Math.min(top, y)
      bottom = Math.max(bottom, y + 1)
    }
  }
  const size = Math.max(right - left, bottom - top) * unit + 2 * MARGIN
  return {
    x: ROOM.from + ((left + right) / 2) * unit - size / 2,
    y: ROOM.from + ((top + bottom) / 2) * unit - size / 2,
    size,
  }
}

/** Squared distance to the nearest solid pixel, along one line of them. */
function spread(line: Float32Array, reach: number, out: Float32Array) {
  for (let at = 0; at < line.length; at += 1) {
    let nearest = Infinity
    const end = Math.min(line.length - 1, at + reach)
    for (let other = Math.max(0, at - reach); other <= end; other += 1) {
      const distance = line[other] + (other - at) ** 2
      if (distance < nearest) nearest = distance
    }
    out[at] = nearest
  }
}

/** Softens steps. */
function blur(mask: Float32Array, width: number) {
  for (const step of [1, width]) {
    const before = mask.slice()
    for (let at = width; at < mask.length - width; at += 1)
      mask[at] = (before[at - step] + 2 * before[at] + before[at + step]) / 4
  }
}

/** A white edge, as if cut out with scissors. */
function cutOut(picture: Uint8Array, width: number) {
  const edge = width / EDGE
  const reach = Math.ceil(edge) + 1
  const far = new Float32Array(width * width)
  const white = new Float32Array(width * width)
  const [line, out] = [new Float32Array(width), new Float32Array(width)]
  for (let y = 0; y < width; y += 1) {
    for (let x = 0; x < width; x += 1) line[x] = picture[(y * width + x) * 4 + 3] > 100 ? 0 : 1e6
    spread(line, reach, out)
    far.set(out, y * width)
  }
  for (let x = 0; x < width; x += 1) {
    for (let y = 0; y < width; y += 1) line[y] = far[y * width + x]!
    spread(line, reach, out)
    for (let y = 0; y < width; y += 1)
      white[y * width + x] = Math.min(1, Math.max(0, edge + 0.5 - Math.sqrt(out[y])))
  }
  blur(white, width)
  for (const [at, covered] of white.entries()) {
    const pixel = at * 4
    const alpha = picture[pixel + 3] / 255
    const added = covered * (1 - alpha)
    const whole = alpha + added
    // Colours come multiplied by their alpha.
    for (let channel = pixel; channel < pixel + 3; channel += 1)
      picture[channel] = whole ? Math.min(255, Math.round((picture[channel] + 255 * added) / whole)) : 255
    picture[pixel + 3] = Math.round(whole * 255)
  }
  return picture
}

export type Drawing = (time: number) => string

/** A drawing at its final size: one moment of it, or all of it. */
export function develop(drawing: Drawing, width: number, { frames, ms }: { frames: number; ms: number }) {
  const drawings = Array.from({ length: frames }, (_, index) => drawing(index / frames))
  const view = viewOf(drawings)
  const frame = (one: string, width: number) => cutOut(Uint8Array.from(pixels(one, view, width)), width)
  return {
    still: (width: number, time = 0.3) =>
      sharp(frame(drawing(time), width), { raw: { width, height: width, channels: 4 } })
        .webp({ quality: 80, effort: 6 })
        .toBuffer(),
    moving: () =>
      sharp(Buffer.concat(drawings.map((one) => frame(one, width))), {
        raw: { width, height: width * frames, channels: 4, pageHeight: width },
      })
        .webp({
          quality: 42,
          alphaQuality: 70,
          effort: 6,
          delay: drawings.map(() => ms),
          loop: 0,
          minSize: true,
        })
        .toBuffer(),
  }
}
