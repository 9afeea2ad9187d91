// What a file may be called, how large it may be, and the one way in which large files are cut.
import type { FileChunks } from '../types.ts'
import { isRecord } from './record.ts'

export function validFileName(name: unknown): name is string {
  return (
    typeof name === 'string' &&
    name.length > 0 &&
    name.length <= 240 &&
    name === name.trim() &&
    name !== '.' &&
    name !== '..' &&
    // oxlint-disable-next-line no-control-regex
    !/[/\\\u0000-\u001f\u007f]/.test(name) &&
    name.isWellFormed()
  )
}

/** Characters that turn a name's end around would let a program pass for a photo. */
export const readableFileName = (name: unknown): unknown =>
  typeof name === 'string' ? name.replace(/[\u202a-\u202e\u2066-\u2069]/g, '') : name

export const FILE_MAX_BYTES = 2 * 1024 ** 3

export const validFileSize = (size: unknown): size is number =>
  Number.isSafeInteger(size) && (size as number) >= 1 && (size as number) <= FILE_MAX_BYTES

export function validFileChunks(value: unknown): value is FileChunks {
  return isRecord(value) && value.version === 1 && value.chunkSize === 4_194_304
}
