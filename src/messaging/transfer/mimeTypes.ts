/*
 * Settles MIME types with opposite priorities. For a document a known extension beats the type
 * that was given; for media the given type beats the extension. Both ways end in a default, so
 * only an invalid document name leads to a throw.
 */
import { validFileName } from '../payloads/index.ts'
import type { AttachmentKind } from '../types.ts'

/**
 * A name without a dot comes back whole: `clip` gives `clip`, which then misses the tables.
 */
const extensionOf = (name: string) => name.split('.').at(-1)!.toLowerCase()

const DOCUMENTS: Record<string, string> = {
  txt: 'text/plain',
  csv: 'text/csv',
  pdf: 'application/pdf',
  zip: 'application/zip',
  apk: 'application/vnd.android.package-archive',
  dmg: 'application/x-apple-diskimage',
  docx: 'application/vnd.openxmlformats-officedocument.wordprocessingml.document',
  xlsx: 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet',
}
const MIME = /^[a-z0-9!#$&^_.+-]+\/[a-z0-9!#$&^_.+-]+$/

/** The type of a document: by its name where that says enough, since systems disagree about the rest. */
export function fileMimeType(name: string, mime?: string): string {
  if (!validFileName(name)) throw new Error('file_name_invalid')
  const extension = extensionOf(name)
  // Looks at own keys only; otherwise a file called `constructor` would find an inherited member
  // instead of a type.
  if (Object.hasOwn(DOCUMENTS, extension)) return DOCUMENTS[extension]
  const given = mime?.toLowerCase() ?? ''
  return MIME.test(given) ? given : 'application/octet-stream'
}

const MEDIA: Record<string, string> = {
  png: 'image/png',
  webp: 'image/webp',
  gif: 'image/gif',
  heic: 'image/heic',
  heif: 'image/heic',
  avif: 'image/avif',
  mov: 'video/quicktime',
  '3gp': 'video/3gpp',
  m4a: 'audio/m4a',
  aac: 'audio/aac',
  wav: 'audio/wav',
}
const USUAL: Record<AttachmentKind, string> = {
  image: 'image/jpeg',
  video: 'video/mp4',
  audio: 'audio/m4a',
  document: 'image/jpeg',
}

/** The type of a photo, a video or a recording; `fileName` may be an address. */
export function inferMediaMimeType(kind: AttachmentKind, mime?: string, fileName = ''): string {
  if (mime) return mime.toLowerCase()
  // The query goes first, so that `blob:x/voice.webm?t=1` ends in `webm` and not in `webm?t=1`.
  const extension = extensionOf(fileName.split('?')[0])
  // Kept out of the table because the extension alone doesn't tell sound from video; `kind`
  // decides.
  if (extension === 'webm') return kind === 'audio' ? 'audio/webm' : 'video/webm'
  return Object.hasOwn(MEDIA, extension) ? MEDIA[extension] : USUAL[kind]
}
