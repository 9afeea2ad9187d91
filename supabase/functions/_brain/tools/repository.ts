/*
 * Lets an agent read a connected repository and propose a change to it, without committing
 * anything itself. Both tools work on a clone through `open`, which ties the work to the use's
 * connection and turns a Refusal into a ToolFailure. A proposal is composed into a diff on that
 * clone, checked there, and returned for a person to decide on.
 */
import { z } from 'zod'
import { connectionId, connectionOf, inRoom, inWords, proposing, type ToolUse, working } from './tool.ts'

const CHARACTERS = 60_000
const MOST_PATHS = 2_000

// git takes a moment to load, which most tasks can do without
const open = async (use: ToolUse) => {
  const { withConnected } = await import('../../_services/repositories/connected.ts')
  // The connection is looked up when the returned function is called, before withConnected starts,
  // so a missing one throws its ToolFailure directly and not by way of inWords.
  return <T>(work: Parameters<typeof withConnected<T>>[2]) =>
    withConnected(use.platform, connectionOf(use).id, work).catch(inWords)
}

export const repositoryRead = working({
  description:
    'Reads a connected repository as it is now: the texts of some files, or, without `paths`, the names of all.',
  input: z.object({ connectionId, paths: z.array(z.string().max(500)).max(10).optional() }),
  summary: ({ paths }) => paths?.join(', ') ?? '',
  async run({ paths }, use) {
    const withClone = await open(use)
    const { isSecret } = await import('../../_services/repositories/patch.ts')
    const text = await withClone(async (clone) => {
      // An empty list counts like an absent one and gives the names, at most 2,000 of them.
      if (!paths?.length) return (await clone.paths()).slice(0, MOST_PATHS).join('\n')
      const files = []
      for (const path of paths) {
        // isSecret is asked first, so a closed file isn't read at all; the notice takes its place
        // and the other files still come.
        const said = isSecret(path) ? 'This file is closed to agents.' : await clone.read(path)
        // `??` keeps an empty file as empty text; only null or undefined becomes "There is no such
        // file."
        files.push(`<file path=${JSON.stringify(path)}>\n${said ?? 'There is no such file.'}\n</file>`)
      }
      return files.join('\n')
    })
    // One limit for all files together: when the first fills the 60,000 characters, nothing of the
    // later ones is left.
    return { text: text.slice(0, CHARACTERS) }
  },
})

const path = z.string().min(1).max(500)

export const repositoryCommit = proposing({
  description:
    'Proposes a change of a connected repository. Read the files first. A person reads the change and has it committed, or not. Ends the work on this request.',
  input: z.object({
    connectionId,
    edits: z
      .array(
        z.union([
          z.object({
            path,
            find: z
              .string()
              .optional()
              .describe('Stands in the file exactly once. Without it, `text` is the whole file.'),
            text: z.string(),
          }),
          z.object({ path, remove: z.literal(true) }),
        ]),
      )
      .min(1)
      .max(100),
    summary: z.string().min(1).max(2000).describe('The message of the commit.'),
  }),
  summary: ({ summary }) => summary,
  async propose({ edits, summary }, use) {
    const withClone = await open(use)
    const [{ compose }, { read }] = await Promise.all([
      import('../../_services/repositories/edit.ts'),
      import('../../_services/repositories/patch.ts'),
    ])
    return withClone(async (clone) => {
      const { diff, paths } = await compose(clone, edits)
      // Its result is dropped; only a throw counts, and that stops the proposal.
      await read(clone, diff, paths) // what would be refused later is better said now
      const files = paths.map((path) => ({ path }))
      // The diff and `baseSha` come from the same clone and belong together: a diff fits the state
      // it was composed on.
      return { developerAction: { ...inRoom(use), baseSha: clone.head, files, unifiedDiff: diff, summary } }
    })
  },
})
