/*
 * Carries agents' proposals to service functions: a look into a database, and a code change in two
 * steps. Preparing a change returns a draft id, and executing sends that id instead of the files
 * and the diff, so it must come second. Each reply is checked for the fields the caller depends
 * on, and an incomplete one throws.
 */
import type { DatabaseOverview } from '../../../../supabase/functions/_brain/rules/services.ts'
import type {
  DatabaseInspectionDraft,
  DeveloperActionDraft,
} from '../../../../supabase/functions/_brain/rules/wire.ts'
import type { AiDataFoundation } from '../foundation/index.ts'
import { isText, rowOf } from '../rows/index.ts'

/** A change that was tried on the newest state, and goes to this branch once somebody agrees. */
export type PreparedChange = DeveloperActionDraft & { draftId: string; targetBranch: 'master' }
export type DeveloperCommitResult = { commitSha: string; branch: 'master'; baseSha: string }

/** What agents propose for a project's databases and repositories. */
export const createProposed = ({ askFunction }: AiDataFoundation) => ({
  async inspectConnectedDatabase({
    kind: inspectionKind,
    projectId,
    roomId,
    connectionId,
    tableName,
    queryText,
  }: DatabaseInspectionDraft): Promise<DatabaseOverview> {
    // An empty or missing `tableName` or `queryText` is left out of the request entirely, as
    // spreading a falsy value adds no key.
    const { overview } = await askFunction('ai-connection-manage', {
      action: 'inspect',
      inspectionKind,
      projectId,
      roomId,
      connectionId,
      ...(tableName && { tableName }),
      ...(queryText && { queryText }),
    })
    // Only the database's name and the presence of a table list are checked; the cast below takes
    // the rest of the overview on trust.
    const { database, tables } = rowOf(overview) ?? {}
    if (!isText(database) || !Array.isArray(tables)) throw new Error('База вернула неполный результат')
    return overview as DatabaseOverview
  },

  async prepareDeveloperAction(draft: DeveloperActionDraft, taskId: string): Promise<PreparedChange> {
    const { projectId, roomId, connectionId, baseSha, files, unifiedDiff, summary } = draft
    const reply = await askFunction('ai-developer-action', {
      action: 'prepare',
      projectId,
      roomId,
      connectionId,
      baseSha,
      files,
      unifiedDiff,
      summary,
      taskId,
    })
    const { id, targetBranch, baseSha: base, safeSummary } = rowOf(reply['draft']) ?? {}
    if (!isText(id) || targetBranch !== 'master' || !isText(base)) {
      throw new Error('Сервер вернул неполный черновик исправления')
    }
    // The draft is spread first so that the service's values win: a draft based on 'a1' that was
    // prepared on 'b2' continues with 'b2'. The summary is likewise replaced if the service sent
    // one.
    return {
      ...draft,
      draftId: id,
      targetBranch,
      baseSha: base,
      summary: isText(safeSummary) ? safeSummary : summary,
    }
  },

  async executeDeveloperAction(prepared: PreparedChange): Promise<DeveloperCommitResult> {
    // The prepared summary becomes the commit message, so a wording that the service replaced
    // earlier is the one used.
    const { projectId, roomId, connectionId, draftId, summary: message } = prepared
    const { ok, commitSha, branch, baseSha } = await askFunction('ai-developer-action', {
      action: 'execute',
      projectId,
      roomId,
      connectionId,
      draftId,
      message,
    })
    if (ok !== true || !isText(commitSha) || branch !== 'master') {
      throw new Error('GitHub не подтвердил commit в master')
    }
    // `baseSha` may be missing from the reply; the one from the preparation then stands in. The
    // commit's own id has no such substitute and is required above.
    return { commitSha, branch, baseSha: isText(baseSha) ? baseSha : prepared.baseSha }
  },
})
