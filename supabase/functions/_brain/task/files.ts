import { Buffer } from 'node:buffer'
import type { UserContent } from 'ai'
import { Refusal } from '../../_platform/function.ts'
import type { Platform } from '../../_platform/platform.ts'
import { quoted } from '../prompts.ts'
import type { AiRunRequest, BrainDocument, BrainTaskCommand } from '../rules/wire.ts'

type Kind = 'image' | 'document' | 'audio'
type Bytes = Uint8Array<ArrayBuffer>
export type NewFile = {
  id: string
  kind: Kind
  name?: string
  mimeType: string
  bytes: Bytes
  width?: number
  height?: number
}
type FileRow = { id: string; kind: Kind; name: string | null; mime_type: string; path: string }

const PART_BYTES = 4 * 1024 * 1024
const MOST_IMAGES = 8
const MOST_DOCUMENTS = 4
const MOST_CHANGED = 4
const IMAGE_BYTES = 5 * 1024 * 1024
const DOCUMENT_BYTES = 1024 * 1024
const DOCUMENT_CHARACTERS = 60_000

const wrong = () => new Refusal(400, 'Файлы для агентов слишком большие, или их слишком много.')

/** What came with a request, checked. `image` repeats the first of `images`. */
export function filesIn({
  images = [],
  image,
  documents = [],
  audio,
}: Pick<AiRunRequest, 'images' | 'image' | 'audio'> & { documents?: Partial<BrainDocument>[] }): NewFile[] {
  const pictures = images.length || !image ? images : [{ id: 'image', ...image }]
  if (pictures.length > MOST_IMAGES || documents.length > MOST_DOCUMENTS) throw wrong()
  const read = (kind: Kind, most: number) => (file: { [name: string]: unknown }) => {
    const { id = kind, name = '', mimeType, data } = file
    if (![id, name, mimeType, data].every((text) => typeof text === 'string')) throw wrong()
    const bytes = new Uint8Array(Buffer.from(data as string, 'base64'))
    if (!bytes.length || bytes.length > most) throw wrong()
    const [short, named, type] = [id, name, mimeType].map((text) => (text as string).slice(0, 200))
    return { id: short, kind, name: named || undefined, mimeType: type, bytes }
  }
  return [
    ...pictures.map(read('image', IMAGE_BYTES)),
    ...documents.map(read('document', DOCUMENT_BYTES)),
    ...(audio ? [audio].map(read('audio', 4 * IMAGE_BYTES)) : []),
  ]
}

/** Empty for a file without a name, or one that was sealed with a key that is gone. */
export const openName = async ({ vault }: Pick<Platform, 'vault'>, sealed: string | null) =>
  sealed ? vault.open(sealed).catch(() => '') : ''

/** Pictures and documents of tasks: sealed in the media store, named in the database. */
export function createFiles({ query, vault, media }: Pick<Platform, 'query' | 'vault' | 'media'>) {
  async function read(path: string) {
    const parts: Bytes[] = []
    for (let part = 0; ; part++) {
      const bytes = await media.read(path, part)
      if (bytes) parts.push(bytes)
      if (!bytes || bytes.length < PART_BYTES) break
    }
    return parts.length ? vault.openBytes(new Uint8Array(await new Blob(parts).arrayBuffer())) : undefined
  }

  async function keep(task: string, role: 'input' | 'result', { bytes, ...file }: NewFile) {
    const path = `${task}/${crypto.randomUUID()}`
    const sealed = await vault.sealBytes(bytes)
    for (let part = 0; part * PART_BYTES < sealed.length; part++) {
      await media.write(path, part, sealed.slice(part * PART_BYTES, (part + 1) * PART_BYTES))
    }
    await query(
      `insert into private.ai_files
          (task_id, id, path, role, kind, name, mime_type, byte_length, width, height, stored)
        values ($1, $2, $3, $4, $5, $6, $7, $8, $9, $10, true) on conflict do nothing`,
      [
        task,
        file.id,
        path,
        role,
        file.kind,
        file.name ? await vault.seal(file.name) : null,
        file.mimeType,
        bytes.length,
        file.width ?? null,
        file.height ?? null,
      ],
    )
  }

  /** The very files that the card names, and no others. */
  async function restore(task: string, wish: Extract<BrainTaskCommand, { kind: 'restore_inputs' }>) {
    const lost = await query<{ id: string; mime_type: string; byte_length: number }>(
      `select id, mime_type, byte_length from private.ai_files where task_id = $1 and role = 'input' and not stored`,
      [task],
    )
    const files = filesIn(wish)
    const isSame =
      files.length === lost.length &&
      files.every(({ id, mimeType, bytes }) =>
        lost.some((one) => one.id === id && one.mime_type === mimeType && one.byte_length === bytes.length),
      )
    if (!lost.length || !isSame) throw new Refusal(400, 'Это не те файлы, с которых начиналась задача.')
    await query(`delete from private.ai_files where task_id = $1 and role = 'input' and not stored`, [task])
    for (const file of files) await keep(task, 'input', file)
  }

  return {
    keep,

    async result(task: string, id: string) {
      const [row] = await query<FileRow & { width: number; height: number }>(
        `select path, mime_type, width, height from private.ai_files
        where task_id = $1 and id = $2 and role = 'result' and stored`,
        [task, id],
      )
      const bytes = row && (await read(row.path))
      return bytes && { bytes, mimeType: row.mime_type, width: row.width, height: row.height }
    },

    /** The files that a task was given, as parts of what its person says. */
    async asSaid(task: string): Promise<Exclude<UserContent, string>> {
      const rows = await query<FileRow>(
        `select id, kind, name, mime_type, path from private.ai_files
        where task_id = $1 and role = 'input' and kind <> 'audio' and stored order by kind, id`,
        [task],
      )
      const parts: Exclude<UserContent, string> = []
      for (const { kind, name, mime_type: mediaType, path } of rows) {
        const bytes = await read(path)
        if (!bytes) continue
        if (kind === 'image') parts.push({ type: 'file', data: bytes, mediaType })
        else {
          const said = (text: string) => quoted(text, 'document')
          const text = new TextDecoder().decode(bytes).slice(0, DOCUMENT_CHARACTERS)
          parts.push({
            type: 'text',
            text: `<document name=${said(JSON.stringify(await openName({ vault }, name)))}>\n${said(text)}\n</document>`,
          })
        }
      }
      return parts
    },

    /** A person gives a task other files, or those again that it has lost. */
    async change(task: string, wish: BrainTaskCommand) {
      if (wish.kind === 'restore_inputs') return restore(task, wish)
      if (wish.kind !== 'amend') return
      const { images, documents } = wish
      for (const [kind, files] of [
        ['image', images],
        ['document', documents],
      ] as const) {
        if (!files) continue
        if (files.length > MOST_CHANGED) throw wrong()
        await query(`delete from private.ai_files where task_id = $1 and role = 'input' and kind = $2`, [
          task,
          kind,
        ])
      }
      for (const file of filesIn({ images, documents })) await keep(task, 'input', file)
    },
  }
}
