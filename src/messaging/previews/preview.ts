import { isRecord } from '../payloads/record.ts'

export type LinkPreview = {
  /** Exactly the address that was asked for. */
  url: string
  title: string
  description: string
  siteName: string
  isVideo: boolean
  /** A picture as a data address. */
  image: string | null
}

const IMAGE = /^data:image\/(?:jpeg|png|webp);base64,[a-z0-9+/]+={0,2}$/i
const MAX_IMAGE = 450_000

/** Also a card must not be turned around or broken up by what a page calls itself. */
// oxlint-disable-next-line no-control-regex
const CONTROLS = /[\u0000-\u001f\u007f\u202a-\u202e\u2066-\u2069]/g

export function checkedPreview(value: unknown, url: string): LinkPreview | null {
  if (!isRecord(value) || value.url !== url) return null
  const { title, description, siteName, image, isVideo } = value
  if (typeof title !== 'string' || typeof description !== 'string' || typeof siteName !== 'string')
    return null
  const clean = (text: string, length: number) => text.replace(CONTROLS, ' ').slice(0, length)
  const isImage = typeof image === 'string' && image.length <= MAX_IMAGE && IMAGE.test(image)
  return {
    url,
    title: clean(title, 240),
    description: clean(description, 400),
    siteName: clean(siteName, 80),
    isVideo: isVideo === true,
    image: isImage ? image : null,
  }
}
