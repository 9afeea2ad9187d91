import { applyPatch, parsePatch, type StructuredPatch } from 'diff'
import { Refusal } from '../../_platform/function.ts'
import type { Changes, Clone } from './clone.ts'

/** What opens something is no agent's to read or to change. */
const SECRET =
  /(^|\/)(\.env(?!\.(example|sample|template)$)[^/]*|\.(npmrc|netrc|pypirc|pgpass|git-credentials)|id_(rsa|dsa|ecdsa|ed25519)|[^/]+\.(pem|key|p12|pfx|jks|keystore))$/i
/** What runs by itself, with the keys of the whole project, isn't theirs to change. */
const RUNS = /(^|\/)\.git(\/|$)|^\.github\/workflows\//i
const PRIVATE_KEY = /-----BEGIN [A-Z ]*PRIVATE KEY-----/

export const isSecret = (path: string) => SECRET.test(path)

/** What the patch makes of the files as they are. `paths`: those that people are shown, and no others. */
export async function read(
  { read }: Pick<Clone, 'read'>,
  diff: string,
  paths: readonly string[],
): Promise<Changes> {
  const changes: Changes = new Map()
  for (const { from, to, patch } of filesIn(diff)) {
    for (const path of [from, to]) {
      if (path === undefined) continue
      if (
        path.split('/').some((part) => !part || part === '.' || part === '..') ||
        isSecret(path) ||
        RUNS.test(path)
      ) {
        throw new Refusal(400, `Файл «${path}» агенты не меняют.`)
      }
      if (!paths.includes(path))
        throw new Refusal(400, `Файл «${path}» меняется, но не назван среди изменённых.`)
    }
    const before = from === undefined ? '' : await read(from)
    const isTaken = from === undefined && (await read(to!)) !== undefined
    const after = before === undefined || isTaken ? false : applyPatch(before, patch)
    if (after === false)
      throw new Refusal(409, `Изменения не подходят к файлу «${from ?? to}»: он стал другим.`)
    if (PRIVATE_KEY.test(after)) throw new Refusal(400, 'В изменениях есть закрытый ключ.')
    if (from !== undefined && from !== to) changes.set(from, undefined)
    if (to !== undefined) changes.set(to, after)
  }
  const untouched = paths.find((path) => !changes.has(path))
  if (untouched !== undefined) throw new Refusal(400, `Файл «${untouched}» назван, но не меняется.`)
  return changes
}

function filesIn(diff: string) {
  let files: StructuredPatch[] = []
  try {
    files = parsePatch(diff)
  } catch {
    // no patch at all
  }
  const named = files.map((patch) => ({
    from: nameOf(patch.oldFileName, 'a/'),
    to: nameOf(patch.newFileName, 'b/'),
    patch,
  }))
  if (!named.length || !named.every(({ from, to, patch }) => (from ?? to) && patch.hunks.length)) {
    throw new Refusal(400, 'Изменения не удалось прочитать.')
  }
  return named
}

const nameOf = (name: string | undefined, side: string) =>
  !name || name === '/dev/null' ? undefined : name.startsWith(side) ? name.slice(side.length) : name
