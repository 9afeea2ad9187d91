/*
 * Checks that an attachment is a plain text or CSV document with a local copy and a valid name,
 * then reads its bytes into base64.
 */
import type { BrainDocument } from '../../../../supabase/functions/_brain/rules/wire.ts'
import { type Attachment, readDocumentBytes, validFileName } from '../../../messaging/index.ts'
import { base64 } from './images.ts'

const TYPES = ['text/plain', 'text/csv']

/** A text document as agents get it; whatever isn't one fails with "unavailable". */
export async function readDocumentForBrain(
  attachment: Attachment | undefined,
  id: string,
): Promise<BrainDocument> {
  const { kind, localUri, fileName = '', mimeType = '' } = attachment ?? {}
  // Types must match exactly: "text/plain; charset=utf-8" fails. A missing attachment fails here,
  // too.
  if (kind !== 'document' || !localUri || !validFileName(fileName) || !TYPES.includes(mimeType)) {
    throw new Error('unavailable')
  }
  const bytes = new Uint8Array(await readDocumentBytes(fetch, localUri))
  return { id, name: fileName, mimeType, data: await base64(bytes), byteLength: bytes.length }
}
