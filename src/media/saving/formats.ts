/** The photos and films that can be saved, and how their files end. */
const extensions: Record<string, string> = {
  'image/png': 'png',
  'image/jpeg': 'jpg',
  'image/webp': 'webp',
  'image/gif': 'gif',
  'image/avif': 'avif',
  'image/heic': 'heic',
  'image/heif': 'heif',
  'image/bmp': 'bmp',
  'video/mp4': 'mp4',
  'video/quicktime': 'mov',
  'video/webm': 'webm',
}

/** Where photos and films stand; one that was just sent may be a file of this page, as stickers are. */
export const isMediaAddress = (uri: string): boolean =>
  /^(blob:|https?:\/\/|data:(image|video)\/|ruvo-media:\/\/cache\/|\/\w)/i.test(uri)

export const extensionOf = (mimeType: string): string | undefined =>
  Object.hasOwn(extensions, mimeType) ? extensions[mimeType] : undefined

/** As an address tells it before anything was fetched. */
export function extensionIn(uri: string): string | undefined {
  const [, type] = /^data:([^;,]*)/i.exec(uri) ?? []
  if (type !== undefined) return extensionOf(type.toLowerCase())
  return /\.(png|jpe?g|webp|gif|avif|hei[cf]|bmp|mp4|mov|webm)(?=[?#]|$)/i.exec(uri)?.[1]
}

export const newFileName = (extension: string | undefined) =>
  `talvek-${Date.now()}${extension ? `.${extension}` : ''}`
