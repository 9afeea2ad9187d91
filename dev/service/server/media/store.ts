/*
 * Keeps files on disk as folders whose entries are parts named 0, 1, 2 and so on. Writing goes
 * through a draft folder and ends with a rename, while reading, measuring and removing work on the
 * finished folders. Each path has to match one pattern before it becomes a place on disk.
 */
import { randomUUID } from 'node:crypto'
import { createReadStream, createWriteStream } from 'node:fs'
import { mkdir, readdir, readFile, rename, rm, stat } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import type { Readable } from 'node:stream'
import { pipeline } from 'node:stream/promises'

const uuid = '[0-9a-f]{8}(?:-[0-9a-f]{4}){3}-[0-9a-f]{12}'
/**
 * Anchored at both ends and without dots except in `.jpg`, so a path can't climb out of the
 * directory. No match begins with `drafts`, so files and drafts don't collide.
 */
const names = new RegExp(`^(?:${uuid}/${uuid}(?:-soundtrack)?|(?:profiles|groups)/${uuid}/${uuid}\\.jpg)$`)

export class WrongSize extends Error {}

/** A folder of files, each a folder of numbered parts. */
export async function createStore(directory: string) {
  const drafts = join(directory, 'drafts')
  await rm(drafts, { recursive: true, force: true }) // left by a service that was killed
  await mkdir(drafts, { recursive: true })
  const folder = (path: string) => {
    if (!names.test(path)) throw new Error('This path names no file.')
    return join(directory, ...path.split('/'))
  }

  return {
    async write(path: string, part: number, size: number, bytes: Readable) {
      const target = join(folder(path), String(part))
      // written beside and renamed: a part is there whole or not at all
      const draft = join(drafts, randomUUID())
      // The draft's folder exists since start-up, but the file's own folder may not, and `rename`
      // doesn't create it.
      await mkdir(dirname(target), { recursive: true })
      try {
        const file = createWriteStream(draft)
        await pipeline(bytes, file)
        // Too few or too many bytes end here, before the rename, so a part already in place stays
        // as it was.
        if (file.bytesWritten !== size) throw new WrongSize()
        await rename(draft, target)
      } catch (error) {
        await rm(draft, { force: true })
        throw error
      }
    },
    /** Less than nothing for a part that isn't there. */
    async size(path: string, part: number) {
      // `folder` would throw for such a path before the `catch` below could help, so it is sorted
      // out first.
      if (!names.test(path)) return -1
      return (await stat(join(folder(path), String(part))).catch(() => ({ size: -1 }))).size
    },
    read: (path: string, part: number, range: { start: number; end: number }) =>
      createReadStream(join(folder(path), String(part)), range),
    async readPart(path: string, part: number) {
      // Uses `this`, so `readPart` must be called on the store and not passed around by itself.
      if ((await this.size(path, part)) < 0) return undefined
      return new Uint8Array(await readFile(join(folder(path), String(part))))
    },
    async sizes(path: string) {
      // A file that was never written gives an empty map; a path outside the pattern still fails.
      const parts = (await readdir(folder(path)).catch(() => [])).filter((name) => /^\d+$/.test(name))
      const sizes = await Promise.all(parts.map(async (part) => (await stat(join(folder(path), part))).size))
      return new Map(parts.map((part, at) => [Number(part), sizes[at]]))
    },
    async remove(paths: string[]) {
      // A missing folder is no error, so removing twice is fine. A path outside the pattern stops
      // the loop, with those before it already removed.
      for (const path of paths) await rm(folder(path), { recursive: true, force: true })
    },
  }
}
