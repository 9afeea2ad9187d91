/*
 * Takes files from the picker to the draft: the limits are checked first, then the files are
 * uploaded one after another, and finally they are attached together. If one upload fails, none is
 * attached.
 */
import type { CloudMediaType } from '../../../supabase/functions/_cloud/contract.ts'
import type { CloudClient } from '../client/client.ts'
import { messageOf } from '../client/errors.ts'
import type { CloudDraft } from './draft.ts'

const MOST_FILES = 10
/**
 * 50 × 1024 × 1024 bytes; a file of exactly this size still passes.
 */
const MOST_BYTES = 52_428_800

/** Uploads the files that somebody chooses, for the message that they are writing. */
export function createAttaching({
  upload,
  chooseFiles,
  draft,
  setBusy,
  tell,
}: Pick<CloudClient, 'upload'> & {
  chooseFiles: () => Promise<readonly File[]>
  draft: CloudDraft
  setBusy: (busy: boolean) => void
  tell: (error: string) => void
}) {
  return async function attach() {
    const files = await chooseFiles()
    if (!files.length) return
    // Files already in the draft count too: 8 there and 3 chosen make 11, and all 3 are refused.
    if (files.length + draft.store.getState().media.length > MOST_FILES)
      return tell('В альбоме может быть до 10 файлов')
    if (files.some(({ size }) => size > MOST_BYTES)) return tell('Файл должен быть не больше 50 MiB')
    tell('')
    setBusy(true)
    try {
      const added = []
      for (const file of files) {
        const { file_id, mime_type } = await upload({ name: file.name, file }, crypto.randomUUID())
        added.push({ file_id, type: mediaTypeOf(mime_type) })
      }
      // The draft is read again, since it may have changed during the uploads.
      draft.attach([...draft.store.getState().media, ...added])
    } catch (error) {
      tell(messageOf(error, 'Не удалось загрузить файл'))
    } finally {
      setBusy(false)
    }
  }
}

const mediaTypeOf = (mimeType: string): CloudMediaType =>
  mimeType.startsWith('image/')
    ? 'photo'
    : ((['video', 'audio'] as const).find((type) => mimeType.startsWith(`${type}/`)) ?? 'document')
