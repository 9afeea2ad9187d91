/*
 * Turns a request from the page into a file at the place chosen in the dialog. A payload with a
 * string `uri` names a cached file, any other object must carry the bytes itself; both kinds are
 * checked before the dialog opens and become a `Save`. Its `write` fills a draft beside the
 * target, and only a draft that `write` approves is handed to `moveOver`. Failures of every kind
 * end as the same word, without a reason.
 */
import { constants } from 'node:fs'
import { copyFile, rm, stat, writeFile } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import type { SaveDialogOptions, SaveDialogReturnValue } from 'electron'
import type { MediaSaveResult } from '../../src/lib/bridge.ts'
import type { Cache } from '../cache/index.ts'
import { moveOver } from '../disk/moveOver.ts'
import type { Caller } from '../trust/calls.ts'
import { parseMediaAddress } from './address.ts'
import { safeFileName } from './fileName.ts'

const MIB = 1024 * 1024
const MAX_BYTES = 100 * MIB
const MAX_TEXT = MIB
/**
 * Applies to cached files, which are copied on disk; the two smaller limits apply to bytes that
 * arrive in the payload itself.
 */
const MAX_FILE = 2048 * MIB

/**
 * Also the list of what may be saved from bytes: a type without an entry is refused. `Документ`
 * marks the texts, which have the lower size limit and may bring their own name.
 */
const extensions: Record<string, { extension: string; kind: 'Фото' | 'Видео' | 'Документ' }> = {
  'image/png': { extension: 'png', kind: 'Фото' },
  'image/jpeg': { extension: 'jpg', kind: 'Фото' },
  'image/webp': { extension: 'webp', kind: 'Фото' },
  'image/gif': { extension: 'gif', kind: 'Фото' },
  'image/avif': { extension: 'avif', kind: 'Фото' },
  'image/heic': { extension: 'heic', kind: 'Фото' },
  'image/heif': { extension: 'heif', kind: 'Фото' },
  'image/bmp': { extension: 'bmp', kind: 'Фото' },
  'video/mp4': { extension: 'mp4', kind: 'Видео' },
  'video/quicktime': { extension: 'mov', kind: 'Видео' },
  'video/webm': { extension: 'webm', kind: 'Видео' },
  'text/plain': { extension: 'txt', kind: 'Документ' },
  'text/csv': { extension: 'csv', kind: 'Документ' },
}

/** A checked request: what the dialog shows, and how the file comes to a path that doesn't exist yet. */
type Save = {
  dialog: SaveDialogOptions
  /** False when what was to be saved is no longer the same. */
  write: (draft: string, caller: Caller) => Promise<boolean>
}

/** Saves where the person says, one file at a time. An existing file survives until its successor is whole. */
export function createMediaSaver(options: {
  resolve: Cache['resolve']
  showSaveDialog: (options: SaveDialogOptions) => Promise<SaveDialogReturnValue>
}) {
  // Held from the first check until the draft is cleared away. There is no `await` between reading
  // and setting it, so two calls can't both get through.
  let busy = false

  return async (caller: Caller, payload: unknown): Promise<MediaSaveResult> => {
    if (busy) return 'failed'
    busy = true
    let draft: string | undefined
    try {
      const save = isRecord(payload) && (await prepare(payload))
      if (!save) return 'failed'
      const { canceled, filePath } = await options.showSaveDialog({
        title: 'Сохранить файл',
        properties: ['createDirectory', 'showOverwriteConfirmation'],
        ...save.dialog,
      })
      // Trust is asked after the dialog, which may stay open for long while the page behind it
      // changes.
      if (canceled || !filePath || !caller.isTrusted()) return 'cancelled'
      // Named before `write` starts, so that `finally` also removes a draft that was only half
      // written. The random part keeps it apart from files already in the folder.
      draft = join(dirname(filePath), `.ruvo-save-${crypto.randomUUID()}.tmp`)
      if (!(await save.write(draft, caller))) return 'failed'
      await moveOver(draft, filePath)
      return 'saved'
    } catch {
      return 'failed' // no path and no content may reach a log
    } finally {
      // `force` accepts a draft that was never created or has already been moved, and the `catch`
      // keeps a failed removal from replacing the result.
      if (draft) await rm(draft, { force: true }).catch(() => {})
      busy = false
    }
  }

  function prepare(payload: Record<string, unknown>) {
    return typeof payload.uri === 'string' ? cachedFile(payload.uri, payload.fileName) : givenBytes(payload)
  }

  async function cachedFile(uri: string, fileName: unknown): Promise<Save | undefined> {
    const address = parseMediaAddress(uri)
    // A name of blanks or dots alone can't name a file, yet `...` passes here and is offered as
    // `talvek` by `safeFileName`.
    if (!address || !isFileName(fileName) || !fileName.trim() || fileName === '.' || fileName === '..')
      return undefined
    const find = () => options.resolve(address.token, address.id)
    const source = await find()
    if (!source || source.size < 1 || source.size > MAX_FILE) return undefined

    // The account may change while the dialog is open or the copy runs: its files are no longer ours then.
    const isSame = async () => {
      const now = await find()
      // A lookup that now finds nothing compares `undefined` with a path and so counts as changed.
      return now?.filePath === source.filePath && now.size === source.size
    }
    return {
      dialog: { defaultPath: safeFileName(fileName) },
      async write(draft, caller) {
        // The lookup comes before the copy, so that nothing foreign is read, and again after it,
        // since a large copy takes time. Between them the draft's own size is measured: 9 bytes
        // where 10 were promised fail the save.
        if (!(await isSame())) return false
        await copyFile(source.filePath, draft, constants.COPYFILE_EXCL)
        const { size } = await stat(draft)
        return size === source.size && (await isSame()) && caller.isTrusted()
      },
    }
  }
}

function givenBytes({ bytes, mimeType, fileName }: Record<string, unknown>): Save | undefined {
  // `hasOwn` keeps inherited names such as `constructor` from passing as a type.
  const type = typeof mimeType === 'string' && Object.hasOwn(extensions, mimeType) && extensions[mimeType]
  if (!type || !(bytes instanceof Uint8Array)) return undefined
  const { extension, kind } = type
  const isText = kind === 'Документ'
  if (bytes.byteLength < 1 || bytes.byteLength > (isText ? MAX_TEXT : MAX_BYTES)) return undefined
  let defaultPath = `talvek-${Date.now()}.${extension}`
  // Only texts keep a given name, and its ending must fit the type: `text/csv` takes `Отчёт.CSV`
  // but refuses `report.exe`. For pictures and videos a given name is ignored.
  if (isText && fileName !== undefined) {
    if (!isFileName(fileName) || !fileName.toLowerCase().endsWith(`.${extension}`)) return undefined
    defaultPath = safeFileName(fileName)
  }
  return {
    dialog: { defaultPath, filters: [{ name: kind, extensions: [extension] }] },
    async write(draft) {
      // `wx` fails rather than write into an existing file, and the mode lets only the owner read
      // the draft.
      await writeFile(draft, bytes, { flag: 'wx', mode: 0o600 })
      return true
    },
  }
}

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null

/**
 * Refuses control characters and both kinds of slash, so a name can't lead into another folder.
 * The length is counted in UTF-16 units.
 */
const isFileName = (value: unknown): value is string =>
  typeof value === 'string' &&
  value.length >= 1 &&
  value.length <= 240 &&
  !value.split('').some((sign) => sign < ' ' || '/\\\u007f'.includes(sign))
