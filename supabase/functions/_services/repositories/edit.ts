import { createTwoFilesPatch } from 'diff'
import { Refusal } from '../../_platform/function.ts'
import type { Clone } from './clone.ts'

/** `find` stands in the file exactly once, and `text` takes its place; without it `text` is the whole new file. */
export type Edit = { path: string; find?: string; text: string } | { path: string; remove: true }

/** Words edits as a patch: people read that, and nobody has to count its lines. */
export async function compose(
  { read }: Pick<Clone, 'read'>,
  edits: readonly Edit[],
): Promise<{ diff: string; paths: string[] }> {
  const files = new Map<string, { before: string | undefined; after: string | undefined }>()
  for (const edit of edits) {
    const { path } = edit
    let file = files.get(path)
    if (!file) {
      const before = await read(path)
      files.set(path, (file = { before, after: before }))
    }
    if ('remove' in edit) file.after = undefined
    else if (edit.find) file.after = replace(path, file.after, edit.find, edit.text)
    else file.after = edit.text
  }
  const changed = [...files].filter(([, { before, after }]) => before !== after)
  if (!changed.length) throw new Refusal(400, 'Nothing would change.')
  return {
    paths: changed.map(([path]) => path),
    diff: changed
      .map(([path, { before, after }]) =>
        createTwoFilesPatch(
          before === undefined ? '/dev/null' : `a/${path}`,
          after === undefined ? '/dev/null' : `b/${path}`,
          before ?? '',
          after ?? '',
        ),
      )
      .join(''),
  }
}

function replace(path: string, text: string | undefined, find: string, by: string): string {
  const parts = text?.split(find) ?? []
  if (parts.length !== 2) {
    throw new Refusal(
      400,
      `The text to find stands ${Math.max(0, parts.length - 1)} times in "${path}", not once.`,
    )
  }
  return parts.join(by)
}
