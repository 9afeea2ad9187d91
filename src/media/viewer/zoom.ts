// Where a photo stands in its frame: first all of it and in the middle, then as near as somebody wants to look.

export type ImageTransform = {
  /** 1 shows all of it. */
  readonly scale: number
  /** From the frame's middle to the photo's, in pixels of the screen. */
  readonly x: number
  readonly y: number
}

export type ImageViewport = {
  readonly width: number
  readonly height: number
  readonly imageWidth: number
  readonly imageHeight: number
}

const NEAREST = 4

export const initialImageTransform: ImageTransform = { scale: 1, x: 0, y: 0 }

/** No gap opens beside a photo that is larger than its frame. */
export function clampImageTransform(
  { scale, x, y }: ImageTransform,
  { width, height, imageWidth, imageHeight }: ImageViewport,
): ImageTransform {
  const held = heldScale(scale)
  const fit = Math.min(width / Math.max(1, imageWidth), height / Math.max(1, imageHeight)) * held
  return {
    scale: held,
    x: within(x, (imageWidth * fit - width) / 2),
    y: within(y, (imageHeight * fit - height) / 2),
  }
}

/** The point at `px`, `py` from the frame's middle stays where it is. */
export function zoomImageAt(
  { scale, x, y }: ImageTransform,
  target: number,
  px: number,
  py: number,
  viewport: ImageViewport,
): ImageTransform {
  const held = heldScale(target)
  const grown = held / scale
  return clampImageTransform({ scale: held, x: px - (px - x) * grown, y: py - (py - y) * grown }, viewport)
}

const heldScale = (scale: number) => Math.min(NEAREST, Math.max(1, scale))

function within(value: number, overflow: number) {
  const limit = Math.max(0, overflow)
  return Math.min(limit, Math.max(-limit, value)) || 0
}
