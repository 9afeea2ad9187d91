// How a file leaves the page where the shell doesn't save it: by the browser's own dialog, or as a download.
/** Nobody learns what becomes of a download that was started. */
export type SaveResult = 'saved' | 'cancelled' | 'started'

const DOWNLOAD_MS = 60_000

type AskForTarget = (options: { suggestedName: string }) => Promise<FileSystemFileHandle>

const wasCancelled = (error: unknown) => error instanceof DOMException && error.name === 'AbortError'

/** Null when the person thought better of it, undefined when there is no such dialog. */
export async function chooseTarget(suggestedName: string): Promise<FileSystemFileHandle | null | undefined> {
  const { showSaveFilePicker: ask } = globalThis as { showSaveFilePicker?: AskForTarget }
  try {
    return await ask?.({ suggestedName })
  } catch (error) {
    if (wasCancelled(error)) return null
    throw error
  }
}

export async function writeTo(target: FileSystemFileHandle, file: Blob): Promise<SaveResult> {
  const writer = await target.createWritable()
  try {
    await writer.write(file)
    await writer.close()
    return 'saved'
  } catch (error) {
    await writer.abort().catch(() => {})
    if (wasCancelled(error)) return 'cancelled'
    throw error
  }
}

export function download(href: string, fileName: string): SaveResult {
  const link = Object.assign(document.createElement('a'), { href, download: fileName, hidden: true })
  document.body.append(link)
  link.click()
  link.remove()
  return 'started'
}

export function downloadBlob(file: Blob, fileName: string): SaveResult {
  const address = URL.createObjectURL(file)
  setTimeout(() => URL.revokeObjectURL(address), DOWNLOAD_MS)
  return download(address, fileName)
}
