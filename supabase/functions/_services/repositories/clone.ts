import fs from 'node:fs'
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import git, { type HttpClient } from 'isomorphic-git'
import http from 'isomorphic-git/http/web'
import { Refusal } from '../../_platform/function.ts'

/** Pages offer no other one. */
export const BRANCH = 'master'

// as it stands, to the last byte: it is written back
const TEXT = new TextDecoder('utf-8', { fatal: true, ignoreBOM: true })

export type Remote = { url: string; token: string }
export type Author = { name: string; email: string }
/** By path; nothing is left of a file without text. */
export type Changes = Map<string, string | undefined>

export type Clone = {
  head: string
  paths: () => Promise<string[]>
  /** Nothing for a file that isn't there. */
  read: (path: string) => Promise<string | undefined>
  /** On top of `head`, and only there: a branch that has moved on refuses it. */
  push: (changes: Changes, message: string, author: Author) => Promise<string>
}

const MOST_BYTES = 100_000_000

/** What a host sends is held in memory, and anybody can connect a repository of any size. */
const bounded = (most: number): HttpClient => ({
  async request(asked) {
    const answer = await http.request(asked)
    return { ...answer, body: answer.body && upTo(most, answer.body) }
  },
})

async function* upTo(most: number, parts: AsyncIterableIterator<Uint8Array>) {
  let length = 0
  for await (const part of parts) {
    length += part.length
    if (length > most) throw new Refusal(400, 'Репозиторий слишком большой для агентов.')
    yield part
  }
}

/** The newest state of a repository, without its past, for as long as the work takes. */
export async function withClone<T>(
  { url, token }: Remote,
  work: (clone: Clone) => Promise<T>,
  most = MOST_BYTES,
): Promise<T> {
  const dir = await mkdtemp(join(tmpdir(), 'talvek-repository-'))
  const at = { fs, dir }
  const there = {
    ...at,
    http: bounded(most),
    url,
    onAuth: () => ({ username: 'x-access-token', password: token }),
  }
  try {
    await git
      .clone({ ...there, ref: BRANCH, singleBranch: true, noTags: true, depth: 1, noCheckout: true })
      .catch(refuse)
    const head = await git.resolveRef({ ...at, ref: BRANCH }).catch(refuse)
    return await work({
      head,
      paths: () => git.listFiles({ ...at, ref: head }),
      async read(filepath) {
        const found = await git.readBlob({ ...at, oid: head, filepath }).catch(() => undefined)
        try {
          return found && TEXT.decode(found.blob)
        } catch {
          throw new Refusal(400, `Файл «${filepath}» не текст.`)
        }
      },
      async push(changes, message, author) {
        const { commit } = await git.readCommit({ ...at, oid: head })
        const planted = await plant(
          at,
          commit.tree,
          [...changes].map(([path, text]) => [path.split('/'), text]),
        )
        const tree = planted ?? (await git.writeTree({ ...at, tree: [] }))
        const made = await git.commit({ ...at, ref: BRANCH, message, author, tree, parent: [head] })
        await git.push({ ...there, ref: BRANCH, remoteRef: BRANCH }).catch(async (error: Error) => {
          // the answer may have been lost, not the commit
          const [now] = await git.listServerRefs({ ...there, prefix: `refs/heads/${BRANCH}` })
          if (now?.oid === made) return
          throw now?.oid === head ? refusal(error) : moved()
        })
        return made
      },
    })
  } finally {
    await rm(dir, { recursive: true, force: true })
  }
}

export const moved = () =>
  new Refusal(409, 'В ветке уже есть новые изменения. Подготовьте исправление ещё раз.')

const CLOSED = 'repository_closed'
export const closed = () =>
  new Refusal(400, 'К репозиторию больше нет доступа. Подключите его заново.', CLOSED)
export const unreachable = () => new Refusal(502, 'Репозиторий сейчас не отвечает. Повторите позже.')
export const isClosed = (error: unknown) => error instanceof Refusal && error.code === CLOSED

function refusal(error: Error): Refusal {
  if (error instanceof Refusal) return error
  const { code, data } = error as { code?: string; data?: { statusCode?: number } }
  if (code === 'NotFoundError') return new Refusal(400, `В репозитории нет ветки ${BRANCH}.`)
  return [401, 403, 404].includes(data?.statusCode ?? 0) ? closed() : unreachable()
}
function refuse(error: Error): never {
  throw refusal(error)
}

type Change = [path: string[], text: string | undefined]

/** Writes a folder anew where something in it has changed. Nothing for one that became empty. */
async function plant(
  at: { fs: typeof fs; dir: string },
  oid: string | undefined,
  changes: Change[],
): Promise<string | undefined> {
  const entries = new Map(
    (oid ? (await git.readTree({ ...at, oid })).tree : []).map((one) => [one.path, one]),
  )
  for (const [name, inside] of Map.groupBy(changes, ([[first]]) => first)) {
    const before = entries.get(name)
    const [[path, text]] = inside
    const isFile = path.length === 1
    const made = isFile
      ? text === undefined
        ? undefined
        : await git.writeBlob({ ...at, blob: new TextEncoder().encode(text) })
      : await plant(
          at,
          before?.type === 'tree' ? before.oid : undefined,
          inside.map(([[, ...rest], text]) => [rest, text]),
        )
    if (!made) entries.delete(name)
    else if (isFile) {
      entries.set(name, {
        path: name,
        oid: made,
        type: 'blob',
        mode: before?.type === 'blob' ? before.mode : '100644',
      })
    } else entries.set(name, { path: name, oid: made, type: 'tree', mode: '040000' })
  }
  return entries.size ? git.writeTree({ ...at, tree: [...entries.values()] }) : undefined
}
