import { Buffer } from 'node:buffer'
import type { Readable } from 'node:stream'

const BEGINNING = 200_000
const END = 4_000

export type Said = { text: string; cut: boolean }

/** Keeps the beginning of what somebody says, and their last words. */
export function listen(stream: Readable): () => Said {
  const beginning: Buffer[] = []
  let end = Buffer.alloc(0)
  let length = 0
  stream.on('data', (part: Buffer) => {
    const room = Math.max(0, BEGINNING - length)
    beginning.push(part.subarray(0, room))
    end = Buffer.concat([end, part.subarray(room)]).subarray(-END)
    length += part.length
  })
  return () => ({
    text: Buffer.concat([...beginning, end]).toString(),
    cut: length > BEGINNING + END,
  })
}
