/*
 * Brings a unified diff into a connected repository in two calls. `prepare` reads the diff against
 * a clone, pushes nothing, and keeps it with the head that it was read on. `execute` takes that
 * draft by its id and pushes it only while the head is still the same. Both pass `connectionIn`
 * first, so the caller's right to the connection in that room is asked for each time, and the kept
 * draft is all that links the two calls.
 */
import { type Call, type Caller, forCallers, Refusal, text } from '../_platform/function.ts'
import { createErrands } from '../_services/errands.ts'
import { moved } from '../_services/repositories/clone.ts'
import { withConnected } from '../_services/repositories/connected.ts'
import { read } from '../_services/repositories/patch.ts'
import { countTrial, proposalOf, requireInRoom } from '../_services/rights.ts'

type Action = (call: Call & { caller: Caller }) => Promise<object>

const LONGEST_DIFF = 1_000_000

/** As somebody has seen it, and the state that it was tried on. */
type Draft = { connection: string; head: string; diff: string; paths: string[] }

/**
 * Only reported to the page: `push` isn't handed it, so another name here would change the answers
 * and not where a commit goes.
 */
const targetBranch = 'master'

async function connectionIn({ body, caller, platform }: Call & { caller: Caller }) {
  const connection = text(body, 'connectionId')
  const room = text(body, 'roomId')
  await requireInRoom(platform, caller.id, { room, tool: 'repository.commit', connection })
  return connection
}

/**
 * Trimmed before the fallback, so a message of spaces alone gets the default too; one of 2,500
 * characters keeps its first 2,000.
 */
const messageIn = (given: string) => given.trim().slice(0, 2000) || 'Changes from Talvek'

const actions: Record<string, Action> = {
  /** Tries the change on the newest state; nothing leaves this service yet. */
  async prepare(call) {
    const { body, caller, platform } = call
    const connection = await connectionIn(call)
    const diff = text(body, 'unifiedDiff')
    const files = Array.isArray(body['files']) ? (body['files'] as { path?: unknown }[]) : []
    const paths = files.map((file) => String(file?.path))
    if (diff.length > LONGEST_DIFF) throw new Refusal(400, 'Изменений слишком много для одного раза.')
    await countTrial(platform, caller.id)
    const head = await withConnected(platform, connection, async (clone) => {
      await read(clone, diff, paths)
      return clone.head
    })
    // `head` ties the diff to the state that it was read on; without it `execute` couldn't tell
    // that the branch has moved.
    const draft: Draft = { connection, head, diff, paths }
    const proposal = await proposalOf(platform, caller.id, body['taskId'])
    const id = await createErrands(platform).keep(caller.id, 'commit', draft, proposal)
    return { draft: { id, targetBranch, baseSha: head, safeSummary: messageIn(text(body, 'summary')) } }
  },

  async execute(call) {
    const { body, caller, platform } = call
    const asked = await connectionIn(call)
    const message = messageIn(text(body, 'message'))
    const id = text(body, 'draftId')
    return createErrands(platform).run(id, caller.id, 'commit', async (draft: Draft) => {
      // The right was checked for the connection named in this request. A draft for another one
      // must not ride on it.
      if (draft.connection !== asked) throw new Refusal(400, 'Запрос неполный.')
      const commitSha = await withConnected(platform, asked, async (clone, author) => {
        // Compared before anything is read or pushed: a commit made since `prepare` ends the
        // attempt here, and the change has to be prepared anew.
        if (clone.head !== draft.head) throw moved()
        return clone.push(await read(clone, draft.diff, draft.paths), message, author)
      })
      return { ok: true, commitSha, branch: targetBranch, baseSha: draft.head }
    })
  },
}

/** Changes of connected repositories, made once somebody has read them. */
export default forCallers(async (call) => {
  const name = text(call.body, 'action')
  // An inherited name such as "toString" is no action, which a plain lookup would miss.
  if (!Object.hasOwn(actions, name)) throw new Refusal(400, 'Запрос неполный.')
  return actions[name](call)
})
