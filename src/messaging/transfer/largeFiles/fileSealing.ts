/*
 * Seals and opens large documents chunk by chunk. An upload starts with one nonce and one
 * additional data text for the file; for each chunk both are checked and the chunk's number is
 * worked into them, the same way in both directions.
 */
import { fromBase64, toBase64, toUtf8, WrongPlaceError, type Sealer } from '../../crypto/index.ts'
import type { FileUploadState } from '../types.ts'
import {
  FILE_CHUNK_BYTES,
  FILE_CHUNK_TAG_BYTES,
  fileChunkCount,
  filePlace,
  validFileSize,
} from './fileChunks.ts'

/** One file's seal: what its chunks share. */
type FileSeal = { nonce: string; aad: string; attachmentId: string; size: number }

const NONCE_BYTES = 24

/** The last four bytes of the nonce count the chunks. */
export function newFileUpload(conversationId: string, messageId: string, size: number): FileUploadState {
  if (!validFileSize(size)) throw new Error('file_size_invalid')
  const nonce = crypto.getRandomValues(new Uint8Array(NONCE_BYTES)).fill(0, NONCE_BYTES - 4)
  const aad = toUtf8(filePlace(`${conversationId}:${messageId}`, size))
  return { nonce: toBase64(nonce), aad: toBase64(aad), next: 0 }
}

export const encryptFileChunk = (
  sealer: Sealer,
  bytes: Uint8Array,
  key: Uint8Array,
  seal: FileSeal,
  index: number,
) => sealer.encryptMediaBytes(bytes, key, ...partsOf(seal, index, bytes.length))

/**
 * The sealed chunk is longer by its tag, which is taken off before the length is checked.
 */
export const decryptFileChunk = (
  sealer: Sealer,
  bytes: Uint8Array,
  key: Uint8Array,
  seal: FileSeal,
  index: number,
) => sealer.decryptMediaBytes(bytes, key, ...partsOf(seal, index, bytes.length - FILE_CHUNK_TAG_BYTES))

/**
 * A file of 5,000,000 bytes has chunks of 4,194,304 and 805,696 bytes.
 */
export const plainChunkSize = (size: number, index: number) =>
  Math.min(FILE_CHUNK_BYTES, size - index * FILE_CHUNK_BYTES)

function partsOf({ nonce, aad, attachmentId, size }: FileSeal, index: number, length: number) {
  const known = validFileSize(size) && Number.isSafeInteger(index) && index >= 0
  if (!known || index >= fileChunkCount(size)) throw new Error('file_chunk_invalid')
  if (length !== plainChunkSize(size, index)) throw new Error('file_chunk_incomplete')
  const place = filePlace(attachmentId, size)
  // The text is built anew from the message's ids and the size, so a seal made for another place
  // is refused before any bytes are opened.
  if (aad !== toBase64(toUtf8(place))) throw new WrongPlaceError()
  const chunkNonce = fromBase64(nonce)
  if (chunkNonce.length !== NONCE_BYTES) throw new Error('file_nonce_invalid')
  // Big-endian: chunk 1 ends in 0, 0, 0, 1. Chunks share a key, so no two may share a nonce.
  new DataView(chunkNonce.buffer).setUint32(NONCE_BYTES - 4, index)
  return [chunkNonce, toUtf8(`${place}|index:${index}|size:${size}`)] as const
}
