const FAR_PX = 64
const FLICK_PX = 18
const FLICK_PX_PER_S = 600

/** Whether a drag that ends here closes the sheet: long, or short and fast, and more downward than sideways. */
export function shouldDismissSheet(dy: number, dx: number, velocityY: number): boolean {
  return dy > Math.abs(dx) && (dy >= FAR_PX || (dy >= FLICK_PX && velocityY >= FLICK_PX_PER_S))
}
