/*
 * Decides who may open an uploaded file and builds the record that callers get for it. getFile
 * runs the id through readableFile, which checks access in the same query that loads the row, and
 * passes the row to fileRecord. avatar is the narrower check for choosing a picture: it accepts an
 * image that the caller uploaded and hands back its id.
 */
import { Refusal } from '../../_platform/function.ts'
import type { Row } from '../../_platform/platform.ts'
import type { CloudFile } from '../contract.ts'
import { id, invalid } from '../input.ts'
import { type MethodCall, type MethodsOf, read } from '../method.ts'

/**
 * byte_size can be a plain number here because readableFile skips rows where it is null.
 */
export type StoredFile = Row & {
  id: string
  owner_id: string
  name: string
  mime_type: string
  byte_size: number
}

/** For whoever uploaded it, or sees a message or a picture with it. */
export async function readableFile({ me, query }: Pick<MethodCall, 'me' | 'query'>, file: string) {
  // A missing file and a forbidden one both yield no row and so the same 404, which does not
  // reveal that the id exists. Messages and chat pictures depend on cloud.may_read; a bot's
  // picture opens for everybody until the bot is deleted.
  const [found] = await query<StoredFile>(
    `select f.id, f.owner_id, f.name, f.mime_type, f.byte_size from cloud.files f where f.id = $1 and f.byte_size is not null and (
      f.owner_kind = $2 and f.owner_id = $3
      or exists (select from cloud.file_uses u join cloud.messages m on m.id = u.message_id
        join cloud.chats c on c.id = m.chat_id where u.file_id = f.id and cloud.may_read(c, $2, $3))
      or exists (select from cloud.chats c where c.avatar_file_id = f.id and cloud.may_read(c, $2, $3))
      or exists (select from cloud.bots b where b.avatar_file_id = f.id and b.status <> 'deleted'))`,
    [file, me.kind, me.id],
  )
  if (!found) throw new Refusal(404, 'Файл не найден или доступ к нему закрыт.')
  return found
}

/** For a bot or a channel: one's own upload. */
export async function avatar({ me, params, query }: MethodCall) {
  const file = id(params, 'avatar_file_id')
  // Ownership matters because a picture in use becomes readable to others through readableFile:
  // without it, naming a stranger's file id would open that file. The empty select list still
  // returns a row, which is all the test needs.
  const [image] = await query(
    `select from cloud.files where id = $1 and owner_kind = $2 and owner_id = $3 and byte_size is not null
      and mime_type like 'image/%'`,
    [file, me.kind, me.id],
  )
  if (!image) throw invalid('Выберите файл изображения')
  return file
}

/**
 * The address carries the file id and no permission of its own.
 */
export const fileRecord = (
  file: Pick<StoredFile, 'id' | 'name' | 'mime_type'>,
  cloudUrl: string,
): CloudFile => ({
  file_id: file.id,
  mime_type: file.mime_type,
  name: file.name,
  download_url: `${cloudUrl}/v1/files/${file.id}`,
})

export const files: MethodsOf<'getFile'> = {
  getFile: read(async (call) =>
    fileRecord(await readableFile(call, id(call.params, 'file_id')), call.platform.cloudUrl),
  ),
}
