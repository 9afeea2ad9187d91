import { Socket } from 'node:net'
import type { Duplex } from 'node:stream'

const LONGEST_MS = 120_000
const MOST_BYTES = 64 * 1024 * 1024
const LOOK_MS = 50

/** A server may be anybody's. One that talks without end, or never comes to its end, is cut off. */
export function guard<Way extends Duplex>(way: Way): Way {
  const end = Date.now() + LONGEST_MS
  let heard = 0
  const isSocket = way instanceof Socket
  // what is sealed on top of a socket is seen by its own count alone
  if (!isSocket) way.on('data', (part: Uint8Array) => (heard += part.length))
  const watch = setInterval(() => {
    if ((isSocket ? way.bytesRead : heard) > MOST_BYTES || Date.now() > end) way.destroy()
  }, LOOK_MS)
  way.on('close', () => clearInterval(watch))
  return way
}
