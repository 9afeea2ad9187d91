/*
 * Stores an uploaded file in parts under its owner's id and records it in `cloud.files`. The row
 * comes first, then the parts, then the size once all are written; a failure on the way removes
 * both bytes and row before the error goes on.
 */
import { Refusal } from '../../_platform/function.ts'
import type { Platform } from '../../_platform/platform.ts'
import type { CloudFile } from '../contract.ts'
import type { Actor } from '../method.ts'
import { fileRecord } from '../methods/files.ts'
import { fileIn } from './form.ts'

const MOST_BYTES = 50 << 20

/** Takes one file into the store. What no message and no avatar names within a day is swept away. */
export async function upload(
  { query, media, cloudUrl }: Pick<Platform, 'query' | 'media' | 'cloudUrl'>,
  owner: Actor,
  request: Request,
): Promise<CloudFile> {
  const sent = await fileIn(request)
  const id = crypto.randomUUID() as string
  // Keeping the last 200 units saves the extension. The cut may split a surrogate pair, which
  // `toWellFormed` replaces.
  const name =
    sent.name
      .replaceAll(/[\p{Cc}/\\]/gu, '')
      .slice(-200)
      .toWellFormed()
      .trim() || 'Файл'
  // Parameters are dropped: `text/plain;charset=utf-8` becomes `text/plain`.
  const [type] = /^[\w.+-]+\/[\w.+-]+/.exec(sent.type) ?? ['application/octet-stream']
  const path = `${owner.id}/${id}`
  await query(
    'insert into cloud.files (id, owner_kind, owner_id, name, mime_type) values ($1, $2, $3, $4, $5)',
    [id, owner.kind, owner.id, name, type],
  )
  try {
    let size = 0
    let part = 0
    for await (const bytes of sent.parts) {
      size += bytes.length
      if (size > MOST_BYTES) throw new Refusal(413, 'Файл должен быть не больше 50 MiB', 'LIMIT')
      // Awaited before the next part is asked for, since that reuses the same memory.
      await media.write(path, part++, bytes)
    }
    await query('update cloud.files set byte_size = $2 where id = $1', [id, size])
  } catch (error) {
    await media.remove([path])
    await query('delete from cloud.files where id = $1', [id])
    throw error
  }
  return fileRecord({ id, name, mime_type: type }, cloudUrl)
}
