/*
 * Plans uploads, checks them once they are done, hands out download addresses and deletes files,
 * with the action named in the body choosing which. An upload takes two calls: prepare-upload has
 * a row recorded through the plans and returns signed addresses, then complete-upload compares
 * what is stored with that row and marks it ready. Downloads and deletions take a list of paths
 * and leave the decision about each to database functions that are given the caller's id.
 */
import { type Body, type Caller, forCallers, Refusal, text } from '../_platform/function.ts'
import type { Platform } from '../_platform/platform.ts'
import { planAttachment, planPhoto } from './plans.ts'

const HOUR = 3600

type FileRow = { path: string; byte_size: number; part_size: number; scope: string }
type Action = (call: { body: Body; caller: Caller; platform: Platform }) => Promise<object>

const actions: Record<string, Action> = {
  // the page offers big files and documents only when it reads exactly this
  capabilities: async () => ({
    version: 1,
    file: { maxBytes: 2_147_483_648, chunkVersion: 1, chunkSize: 4_194_304 },
    document: { maxBytes: 1_048_576 },
  }),

  async 'prepare-upload'({ body, caller, platform }) {
    const attachment = body['scope'] === 'attachment'
    const file = await (attachment ? planAttachment : planPhoto)(platform, caller, body)
    const uploadUrls = await platform.media.uploadUrls({ ...file, seconds: HOUR })
    // The page has to cut an attachment into parts of exactly this size, since complete-upload
    // measures every part against it.
    return { path: file.path, uploadUrls, ...(attachment && { chunkSize: file.partSize }) }
  },

  async 'complete-upload'({ body, caller, platform }) {
    const path = text(body, 'path')
    const [file] = await platform.query<FileRow>(
      'select byte_size, part_size from private.media_objects where path = $1 and owner_id = $2',
      [path, caller.id],
    )
    // The query also asks for the owner, so somebody else's path gets the same answer as an
    // unknown one.
    if (!file) throw new Refusal(404, 'Эта загрузка не начата. Отправьте файл ещё раз.')
    const there = await platform.media.sizes(path)
    for (let part = 0; part * file.part_size < file.byte_size; part++) {
      // Every part is full except perhaps the last. With 10,000,000 bytes in parts of 4,194,320,
      // parts 0 and 1 must be full and part 2 must hold 1,611,360. A part that has not arrived
      // gives undefined and is refused too.
      if (there.get(part) !== Math.min(file.part_size, file.byte_size - part * file.part_size)) {
        throw new Refusal(409, 'Файл загружен не полностью. Отправьте его ещё раз.')
      }
    }
    await platform.query('update private.media_objects set ready = true where path = $1', [path])
    return { ok: true }
  },

  async download({ body, caller, platform }) {
    // Paths that are unknown or not allowed are left out of the answer without an error, so a page
    // must match items by path, not by position.
    const rows = await platform.query<FileRow>(
      `select path, byte_size, part_size, scope from private.media_objects o
      where path = any ($1) and private.may_download($2, o)`,
      [pathsOf(body), caller.id],
    )
    const files = rows.map(({ path, byte_size, part_size, scope }) => ({
      path,
      byteSize: byte_size,
      partSize: part_size,
      // pages keep the addresses of photos for a day
      seconds: scope === 'attachment' ? HOUR / 4 : 48 * HOUR,
    }))
    const urls = await platform.media.downloadUrls(files)
    // Addresses are paired with files by index, which relies on downloadUrls keeping the order it
    // was given.
    return { items: files.map(({ path, byteSize }, at) => ({ path, urls: urls[at], byteSize })) }
  },

  // A page tidies up before the row that names a file is gone, and that may be refused: a named file just stays.
  async delete({ body, caller, platform }) {
    await platform.transaction(async (query) => {
      const gone = await query<{ path: string }>('select private.delete_media($1, $2) as path', [
        caller.id,
        pathsOf(body),
      ])
      // Stays inside the transaction, so that a failed removal does not leave files behind whose
      // rows are already gone.
      await platform.media.remove(gone.map(({ path }) => path))
    })
    return { ok: true }
  },
}

/** Hands out signed addresses of files; the bytes themselves are sealed by the pages. */
export default forCallers(async ({ body, caller, platform }) => {
  const name = text(body, 'action')
  // Looks at own keys only: a name such as "constructor" would otherwise find something inherited
  // from Object.
  const action = Object.hasOwn(actions, name) ? actions[name] : undefined
  if (!action) throw new Refusal(400, 'Запрос неполный.')
  return action({ body, caller, platform })
})

function pathsOf(body: Body) {
  const paths = body['paths']
  if (!Array.isArray(paths) || paths.length > 100 || !paths.every((path) => typeof path === 'string')) {
    throw new Refusal(400, 'За один раз можно назвать не больше ста файлов.')
  }
  return paths
}
