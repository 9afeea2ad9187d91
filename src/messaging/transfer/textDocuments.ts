// Small texts, which the interface can show itself.

const DOCUMENT_MAX_BYTES = 1024 ** 2

/**
 * Carries the reason as `code`, by which `documentRefusal` tells these errors from all others; the
 * message is the same word with a prefix, as in `document_size`.
 */
class DocumentAttachmentError extends Error {
  readonly code: 'unsupported' | 'size' | 'encoding' | 'unavailable'

  constructor(code: DocumentAttachmentError['code']) {
    super(`document_${code}`)
    this.name = 'DocumentAttachmentError'
    this.code = code
  }
}

/** Why a document can't be used, as one of the texts in `documents` says it. */
export const documentRefusal = (error: unknown) =>
  error instanceof DocumentAttachmentError ? error.code : undefined

// oxlint-disable-next-line no-control-regex
const CONTROL = /[\u0000-\u001f\u007f]/
// oxlint-disable-next-line no-control-regex
const CONTROL_IN_TEXT = /[\u0000-\u0008\u000b\u000c\u000e-\u001f\u007f]/

/**
 * `length` counts UTF-16 units, and `isWellFormed` refuses a lone surrogate.
 */
const documentFileName = (name: unknown): name is string =>
  typeof name === 'string' &&
  name.length > 0 &&
  name.length <= 240 &&
  name === name.trim() &&
  !CONTROL.test(name) &&
  name.isWellFormed()

export function documentMimeType(name: string): 'text/plain' | 'text/csv' {
  // An invalid name makes this false, which matches neither extension and ends as `unsupported`.
  const extension = documentFileName(name) && name.split('.').at(-1)!.toLowerCase()
  if (extension === 'txt') return 'text/plain'
  if (extension === 'csv') return 'text/csv'
  throw new DocumentAttachmentError('unsupported')
}

export function decodeDocumentText(bytes: Uint8Array): string {
  // Checked before decoding, so that oversized input costs no decoding. An empty document is
  // refused as well.
  if (bytes.length < 1 || bytes.length > DOCUMENT_MAX_BYTES) throw new DocumentAttachmentError('size')
  let text: string
  try {
    // `fatal` makes invalid UTF-8 throw; without it such bytes would silently turn into
    // replacement characters.
    text = new TextDecoder('utf-8', { fatal: true }).decode(bytes)
  } catch {
    throw new DocumentAttachmentError('encoding')
  }
  // Tab, line feed and carriage return pass; a NUL, though valid UTF-8, is refused here.
  if (CONTROL_IN_TEXT.test(text)) throw new DocumentAttachmentError('encoding')
  return text
}

/** Gives its type, when it is such a text. */
export async function textDocumentType(file: File): Promise<'text/plain' | 'text/csv'> {
  const mimeType = documentMimeType(file.name)
  // The one byte above the limit is what lets the size check fail: a 5 MiB file arrives as
  // 1,048,577 bytes, while a cut at the limit itself would pass as a whole document.
  const start = file.slice(0, DOCUMENT_MAX_BYTES + 1) // of a huge file no more is read
  decodeDocumentText(new Uint8Array(await start.arrayBuffer()))
  return mimeType
}

export async function readDocumentBytes(fetch: typeof globalThis.fetch, url: string): Promise<Uint8Array> {
  if (!/^(blob|ruvo-media):/.test(url)) throw new DocumentAttachmentError('unavailable')
  const answer = await fetch(url).catch(() => null)
  if (!answer?.ok) throw new DocumentAttachmentError('unavailable')
  const bytes = new Uint8Array(await answer.arrayBuffer())
  // Called only for its checks. The caller gets the bytes as they were read, including a byte
  // order mark that decoding would drop.
  decodeDocumentText(bytes)
  return bytes
}
