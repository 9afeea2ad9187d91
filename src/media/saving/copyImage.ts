import { fetchMedia } from './fetchMedia.ts'
import { isMediaAddress } from './formats.ts'

const MAX_PIXELS = 32 * 1024 ** 2

/** Every program takes a PNG, whatever the photo was. */
export async function copyImageToClipboard(uri: string): Promise<void> {
  const png = pngOf(uri)
  png.catch(() => {}) // the clipboard says so, too
  // Begun within the press that asked for it; the picture may follow.
  await navigator.clipboard.write([new ClipboardItem({ 'image/png': png })])
}

async function pngOf(uri: string): Promise<Blob> {
  if (!isMediaAddress(uri)) throw new Error('Unsupported image')
  const photo = await createImageBitmap(await fetchMedia(uri))
  const { width, height } = photo
  try {
    if (width * height > MAX_PIXELS) throw new Error('Image too large')
    const canvas = new OffscreenCanvas(width, height)
    canvas.getContext('2d')!.drawImage(photo, 0, 0)
    return await canvas.convertToBlob()
  } finally {
    photo.close()
  }
}
