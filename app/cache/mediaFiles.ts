import {
  appendFileSync,
  chmodSync,
  mkdirSync,
  readdirSync,
  renameSync,
  rmSync,
  statSync,
  writeFileSync,
} from 'node:fs'
import { join } from 'node:path'

const MIB = 1024 * 1024
const MAX_CHUNK = 4 * MIB
const MAX_WHOLE = 512 * MIB
export const MAX_FILE = 2048 * MIB

const HASH = /^[0-9a-f]{64}$/
/** Accounts, media and sessions are all named by 64 hexadecimal characters. */
export const isHash = (value: unknown): value is string => typeof value === 'string' && HASH.test(value)

export type MediaFiles = ReturnType<typeof createMediaFiles>

/** The account's decrypted media, one file each. What is being written lies in `<id>.tmp` beside it. */
export function createMediaFiles(directory: string) {
  mkdirSync(directory, { recursive: true, mode: 0o700 })

  const pathOf = (id: unknown) => {
    if (!isHash(id)) throw new Error('cache_file_invalid')
    return join(directory, id)
  }
  const draftOf = (id: unknown) => `${pathOf(id)}.tmp`

  return {
    /** Bytes in the file, 0 when there is none. */
    size: (id: string) => sizeOf(pathOf(id)) ?? 0,
    path: pathOf,

    put(id: string, bytes: Uint8Array) {
      if (!isBytes(bytes, MAX_WHOLE)) throw new Error('cache_file_invalid')
      const draft = draftOf(id)
      try {
        writeDraft(draft, bytes)
        renameSync(draft, pathOf(id))
      } finally {
        rmSync(draft, { force: true })
      }
    },

    begin: (id: string) => writeDraft(draftOf(id), new Uint8Array()),

    append(id: string, offset: number, bytes: Uint8Array) {
      const draft = draftOf(id)
      const fits =
        isBytes(bytes, MAX_CHUNK) &&
        Number.isSafeInteger(offset) &&
        offset >= 0 &&
        offset + bytes.byteLength <= MAX_FILE &&
        sizeOf(draft) === offset
      if (!fits) throw new Error('cache_chunk_invalid')
      appendFileSync(draft, bytes)
    },

    finish(id: string, size: number) {
      const draft = draftOf(id)
      const whole = Number.isSafeInteger(size) && size >= 1 && size <= MAX_FILE && sizeOf(draft) === size
      if (!whole) throw new Error('cache_write_incomplete')
      renameSync(draft, pathOf(id))
    },

    abort: (id: string) => rmSync(draftOf(id), { force: true }),
    remove: (id: string) => rmSync(pathOf(id), { force: true }),

    /** Drops what a killed run left: unfinished writes, and files that no row knows. */
    sweep(known: Set<unknown>) {
      for (const entry of readdirSync(directory, { withFileTypes: true })) {
        const [name, id, unfinished] = /^([0-9a-f]{64})(\.tmp)?$/.exec(entry.name) ?? []
        if (name && entry.isFile() && (unfinished || !known.has(id))) rmSync(join(directory, name))
      }
    },
  }
}

function writeDraft(path: string, bytes: Uint8Array) {
  writeFileSync(path, bytes, { mode: 0o600 })
  chmodSync(path, 0o600) // the mode above counts only for a file that wasn't there
}

function sizeOf(path: string) {
  const found = statSync(path, { throwIfNoEntry: false })
  return found?.isFile() ? found.size : undefined
}

function isBytes(value: unknown, most: number): value is Uint8Array {
  return value instanceof Uint8Array && value.byteLength >= 1 && value.byteLength <= most
}
