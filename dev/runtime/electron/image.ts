// `nativeImage`: the shell's icons and captures, as the bytes they are.
import { readFileSync } from 'node:fs'

export type Image = ReturnType<typeof imageFromBytes>

export function imageFromBytes(bytes: Buffer) {
  return {
    isEmpty: () => bytes.length === 0,
    toPNG: () => bytes,
    resize: () => imageFromBytes(bytes), // nothing here shows an icon at a size of its own
  }
}

export const nativeImage = {
  createFromPath(path: string) {
    try {
      return imageFromBytes(readFileSync(path))
    } catch {
      return imageFromBytes(Buffer.alloc(0))
    }
  },
}
