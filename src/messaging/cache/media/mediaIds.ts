import { hashText } from '../../crypto/index.ts'
import type { AttachmentKind } from '../../types.ts'

/** A link preview lies in the cache as a file of its message, under this type. */
export const LINK_PREVIEW_MIME = 'application/vnd.ulmera.link-preview+json'

/** Files are named by what they belong to and their type: the same always gives the same name. */
export const mediaKey = (messageId: string, mime: string) => hashText(`${messageId}:${mime}`)

export const soundtrackOf = (messageId: string) => `${messageId}-soundtrack`

export function mediaKind(mime: string): AttachmentKind {
  const [family] = mime.split('/')
  return family === 'image' || family === 'video' || family === 'audio' ? family : 'document'
}
