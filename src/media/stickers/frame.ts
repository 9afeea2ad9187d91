/** How large a sticker stands in the chat: the longer side is always the same, whatever a peer says of its file. */
const SIDE = 208
const LEAST = 48

export function stickerFrame(width = 0, height = 0): { width: number; height: number } {
  const given = width / height
  const ratio = width > 0 && height > 0 && Number.isFinite(given) && given > 0 ? given : 1
  const short = (share: number) => Math.round(Math.max(LEAST, SIDE * share))
  return ratio < 1 ? { width: short(ratio), height: SIDE } : { width: SIDE, height: short(1 / ratio) }
}
