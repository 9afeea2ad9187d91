// How long a recording is. MP4 files say so themselves, in boxes within boxes; any other goes by the recorder's clock.

/** A damaged file may claim boxes without end. */
const MOST_BOXES = 256
/**
 * The type may end there or go on with parameters after a semicolon.
 */
const MP4 = /^audio\/(m4a|x-m4a|mp4)(;|$)/i
/**
 * All 32 bits set: the short header's way to say that the duration isn't known.
 */
const UNKNOWN = 2 ** 32 - 1

/**
 * Offsets in the file: start lies behind the head, end is the first byte after the box.
 */
type Box = { type: string; start: number; end: number }

export async function recordedVoiceDurationMs(file: Blob, measuredMs: number): Promise<number> {
  if (!MP4.test(file.type)) return measuredMs
  return readM4aDurationMs(file).catch(() => measuredMs)
}

export async function readM4aDurationMs(file: Blob): Promise<number> {
  // One allowance for all levels of the file together, not for each list of boxes.
  let boxesLeft = MOST_BOXES

  async function read(at: number, length: number) {
    // Slicing a Blob past its end would quietly give fewer bytes.
    if (at + length > file.size) unavailable()
    return new DataView(await file.slice(at, at + length).arrayBuffer())
  }

  // Reads only the heads and jumps from one to the next, so the sound itself is never loaded.
  async function boxesOf({ start, end }: Pick<Box, 'start' | 'end'>): Promise<Box[]> {
    const boxes: Box[] = []
    for (let at = start; at < end;) {
      boxesLeft -= 1
      if (boxesLeft < 0 || end - at < 8) unavailable()
      const head = await read(at, 8)
      let size = head.getUint32(0)
      let header = 8
      if (size === 0) size = end - at // it runs to the end
      if (size === 1) {
        if (end - at < 16) unavailable()
        size = safe((await read(at + 8, 8)).getBigUint64(0))
        header = 16
      }
      // A size below its head could leave the loop standing still; one beyond the parent would
      // read foreign bytes.
      if (size < header || size > end - at) unavailable()
      const type = String.fromCharCode(...[4, 5, 6, 7].map((byte) => head.getUint8(byte)))
      boxes.push({ type, start: at + header, end: at + size })
      at += size
    }
    return boxes
  }

  /** The first of this type with room for what is read of it. */
  const first = (boxes: Box[], type: string, bytes = 0) => {
    const box = boxes.find((one) => one.type === type)
    return box && box.end - box.start >= bytes ? box : undefined
  }

  const top = await boxesOf({ start: 0, end: file.size })
  const movie = first(top, 'moov')
  // An index without any sound data beside it counts as no recording.
  if (!movie || !top.some(({ type, start, end }) => type === 'mdat' && end > start)) unavailable()
  for (const track of await boxesOf(movie)) {
    const media = track.type === 'trak' && first(await boxesOf(track), 'mdia')
    const inside = media ? await boxesOf(media) : []
    const handler = first(inside, 'hdlr', 12)
    const isSound = handler && (await read(handler.start + 8, 4)).getUint32(0) === 0x73_6f_75_6e // "soun"
    if (!isSound) continue

    const header = first(inside, 'mdhd', 24) ?? unavailable()
    const version = (await read(header.start, 1)).getUint8(0)
    // Indexed by version: 24 bytes for 0, 36 for 1, and any other version is refused.
    const length = [24, 36][version] ?? unavailable()
    if (header.end - header.start < length) unavailable()
    const fields = await read(header.start, length)
    const [scale, duration] = version
      ? [fields.getUint32(20), safe(fields.getBigUint64(24))]
      : [fields.getUint32(12), fields.getUint32(16)]
    // A scale of 0 would divide by zero.
    if (!scale || !duration || (version === 0 && duration === UNKNOWN)) unavailable()
    // Duration counts in units of the scale: 3 at 2000 a second is 1.5 ms, rounded to 2.
    return Math.round((duration / scale) * 1000)
  }
  return unavailable()
}

function safe(value: bigint): number {
  return value <= Number.MAX_SAFE_INTEGER ? Number(value) : unavailable()
}

/**
 * Returning never lets it stand behind ?? and narrows what was checked before it.
 */
function unavailable(): never {
  throw new Error('voice_duration_unavailable')
}
