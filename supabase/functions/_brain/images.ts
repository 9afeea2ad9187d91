/*
 * Answers two requests about pictures made by AI tasks: a page of those not yet delivered to the
 * conversation, and one picture in full. Both look only at succeeded `image.generate` operations
 * that pass the shared `visible` condition, and both answer as a run result with no agents and an
 * empty final answer. The list gives pairs of ids, which `readImage` takes as `runtimeTaskId` and
 * `operationId`.
 */
import { Buffer } from 'node:buffer'
import type { Platform } from '../_platform/platform.ts'
import { Refusal } from '../_platform/function.ts'
import { BRAIN } from './rules/brain.ts'
import type { AgentModelRef, AiRunRequest, AiRunResult } from './rules/wire.ts'
import { createFiles, openName } from './task/files.ts'
import { visible } from './task/snapshot.ts'

type Run = { asked: AiRunRequest; me: string; platform: Platform }

/**
 * The query fetches one row more than this, which tells whether another page follows without a
 * separate count.
 */
const PAGE = 16

/** Pictures whose message isn't in the room yet: of one's own tasks, and of those that run by schedule. */
export async function listImages({ asked, me, platform }: Run): Promise<AiRunResult> {
  const rows = await platform.query<{ taskId: string; operationId: string }>(
    `select t.id as "taskId", o.id as "operationId" from private.ai_operations o join private.ai_tasks t on t.id = o.task_id
    where ${visible}
      and o.tool_key = 'image.generate' and o.state = 'succeeded' and ($3::uuid is null or o.id > $3)
      and not exists (select from private.ai_deliveries d
        where d.conversation_id = t.conversation_id and d.source_id = o.id::text)
    order by o.id limit ${PAGE + 1}`,
    [asked.conversationId, me, asked.imageCursor ?? null],
  )
  const imageResults = rows.slice(0, PAGE)
  // With 17 rows found, 16 are returned and the cursor is the id of the 16th; the next query goes
  // on after it with `o.id > $3`. With 16 or fewer the cursor is null and the list is at its end.
  const nextImageCursor = rows.length > PAGE ? imageResults.at(-1)!.operationId : null
  return { agents: [], finalAnswer: '', imageResults, nextImageCursor }
}

/** Who reads along sees that it was a model for pictures, and which. */
const painter = ({ setting }: Pick<Platform, 'setting'>): AgentModelRef => ({
  kind: 'image',
  provider: 'ruvo',
  id: setting('TALVEK_AI_IMAGE_MODEL') ?? 'image',
})

export async function readImage({ asked, me, platform }: Run): Promise<AiRunResult> {
  const [row] = await platform.query<{
    taskId: string
    operationId: string
    caption: string | null
    delivered: boolean
  }>(
    `select t.id as "taskId", o.id as "operationId", f.name as caption,
      exists (select from private.ai_deliveries d
        where d.conversation_id = t.conversation_id and d.source_id = o.id::text) as delivered
    from private.ai_operations o join private.ai_tasks t on t.id = o.task_id
    left join private.ai_files f on f.task_id = t.id and f.id = o.id::text
    where ${visible} and t.id::text = $3 and o.id::text = $4
      and o.tool_key = 'image.generate' and o.state = 'succeeded'`,
    [asked.conversationId, me, asked.runtimeTaskId ?? '', asked.operationId ?? ''],
  )
  if (!row) throw new Refusal(400, 'Такой картинки больше нет.')
  const { taskId, operationId, caption, delivered } = row
  // A picture that is already delivered is reported as such without its data, so its file isn't
  // read.
  const file = delivered ? undefined : await createFiles(platform).result(taskId, operationId)
  // Stays undefined without a file, and the spread below then leaves the `image` key out of the
  // answer.
  const image = file && {
    sourceOperationId: operationId,
    data: Buffer.from(file.bytes).toString('base64'),
    mimeType: file.mimeType,
    width: file.width,
    height: file.height,
    caption: await openName(platform, caption),
    agent: { ...BRAIN, model: painter(platform) },
  }
  return {
    agents: [],
    finalAnswer: '',
    imageResult: { taskId, operationId, delivered, ...(image && { image }) },
  }
}
