// Large documents are sealed in chunks, each of which can be sent, checked and opened alone.
import { fromBase64, fromUtf8 } from '../../crypto/index.ts'
import { FILE_MAX_BYTES, validFileChunks, validFileSize } from '../../payloads/file.ts'
import type { Attachment, FileChunks } from '../../types.ts'

export { FILE_MAX_BYTES, validFileSize }
export const FILE_CHUNK_BYTES = 4_194_304
export const FILE_CHUNK_TAG_BYTES = 16
/** How every document is cut that is sent from here. */
export const FILE_CHUNKS: FileChunks = { version: 1, chunkSize: FILE_CHUNK_BYTES }

export const fileChunkCount = (size: number) => Math.ceil(size / FILE_CHUNK_BYTES)
export const encryptedFileSize = (size: number) => size + FILE_CHUNK_TAG_BYTES * fileChunkCount(size)

/** The additional data that all chunks of a file share; each one adds its number. */
export const filePlace = (attachmentId: string, size: number) =>
  `ruvo|attachment:${attachmentId}|v:2|size:${size}|chunk:${FILE_CHUNK_BYTES}`
const ANY_FILE_PLACE = /^ruvo\|attachment:[^|]+\|v:2\|size:(\d+)\|chunk:4194304$/

/** Some messages don't say that their file came in chunks, but its seal does. */
export function fileChunkFormat({
  kind,
  fileChunks,
  size,
  encryptedAad,
}: Attachment): FileChunks | undefined {
  if (kind !== 'document') return undefined
  if (validFileChunks(fileChunks)) return fileChunks
  if (!validFileSize(size) || !encryptedAad || encryptedAad.length > 1024) return undefined
  try {
    const sealedSize = ANY_FILE_PLACE.exec(fromUtf8(fromBase64(encryptedAad)))?.[1]
    return Number(sealedSize) === size ? FILE_CHUNKS : undefined
  } catch {
    return undefined
  }
}
