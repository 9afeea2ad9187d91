// Saves files where the person says. The shell writes them; its dialog is the system's.
import { documentMimeType, decodeDocumentText, fileMimeType, validFileName } from '../../messaging/index.ts'
import { desktopBridge } from '../../page/storage/index.ts'
import { chooseTarget, download, downloadBlob, writeTo, type SaveResult } from './browser.ts'
import { fetchMedia } from './fetchMedia.ts'
import { extensionIn, extensionOf, isMediaAddress, newFileName } from './formats.ts'

export type { SaveResult } from './browser.ts'
export { copyImageToClipboard } from './copyImage.ts'

/** A photo or a film. */
export async function saveMediaToLibrary(uri: string): Promise<SaveResult> {
  if (!isMediaAddress(uri)) throw new Error('Unsupported media URI')
  const shell = desktopBridge()
  // A browser asks only right after a press, not after a download.
  const target = shell ? undefined : await chooseTarget(newFileName(extensionIn(uri)))
  if (target === null) return 'cancelled'
  const file = await fetchMedia(uri)
  const extension = extensionOf(file.type)
  if (!extension) throw new Error('Unsupported media format')
  if (shell) return settled(shell.saveMedia({ bytes: await file.bytes(), mimeType: file.type }))
  return target ? writeTo(target, file) : downloadBlob(file, newFileName(extension))
}

/** Any file, under its own name. The shell copies it, so its size doesn't matter. */
export async function saveFile(uri: string, fileName: string, mimeType?: string): Promise<SaveResult> {
  if (!validFileName(fileName)) throw new Error('file_name_invalid')
  if (uri.startsWith('blob:')) return download(uri, fileName) // the page's own memory, out of the shell's reach
  const shell = desktopBridge()
  if (!shell) throw new Error('file_source_unavailable')
  return settled(shell.saveMedia({ uri, fileName, mimeType: fileMimeType(fileName, mimeType) }))
}

/** A short text that the page holds itself. */
export async function saveDocument(bytes: Uint8Array<ArrayBuffer>, name: string): Promise<SaveResult> {
  const mimeType = documentMimeType(name)
  decodeDocumentText(bytes)
  const fileName = name.replaceAll(/[/\\:*?"<>|]/g, '_')
  const shell = desktopBridge()
  if (shell) return settled(shell.saveMedia({ bytes, mimeType, fileName }))
  const file = new Blob([bytes], { type: mimeType })
  const target = await chooseTarget(fileName)
  if (target === null) return 'cancelled'
  return target ? writeTo(target, file) : downloadBlob(file, fileName)
}

async function settled(answer: Promise<SaveResult | 'failed'>): Promise<SaveResult> {
  const result = await answer
  if (result === 'failed') throw new Error('file_save_failed')
  return result
}
