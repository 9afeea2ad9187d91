// The calls of `ai-agent-run`, each with the card as its answer. Only a dead session is answered with 401 or 403: at
// those the page tells people to sign in again.
import { z } from 'zod'
import { countAttempt } from '../_platform/attempts.ts'
import { Refusal } from '../_platform/function.ts'
import type { Platform } from '../_platform/platform.ts'
import { chooseModel } from './model/choose.ts'
import { hear } from './model/hear.ts'
import { readStrategy } from './model/strategy.ts'
import { newest } from './prompts.ts'
import { isWorking } from './rules/statuses.ts'
import type { AiRunRequest, AiRunResult, BrainRuntime } from './rules/wire.ts'
import { answerQuestion, command, conflict, decide } from './task/commands.ts'
import { createFiles, filesIn, type NewFile } from './task/files.ts'
import { type SeenRow, seen, snapshotOf, visible } from './task/snapshot.ts'
import { createStore } from './task/store.ts'
import { emptyCard, newLog, sealCard, sealLog, type Task, type TaskRow } from './task/task.ts'
import { work } from './work.ts'

type Run = { asked: AiRunRequest; me: string; platform: Platform }

const ANSWER_MS = 8_000
const PAGE = 20
const FILES_MINUTES = 5
const TASKS_AN_HOUR = 60
/** Newer than any that a page may know. */
const LAST_REVISION = 2 ** 31 - 1

export const empty: AiRunResult = { agents: [], finalAnswer: '' }
const refuse = (message: string) => new Refusal(400, message)
const unknown = () => refuse('Такой задачи больше нет.')

async function findTask({ asked, me, platform }: Run, mustSteer: boolean): Promise<SeenRow> {
  const [row] = await platform.query<SeenRow & { steers: boolean }>(
    `select ${seen}, private.may_steer($2, t) as steers from private.ai_tasks t
    where ${visible} and case when $3::text is null then t.owner_id = $2 and t.request_key = $4
      else t.id::text = $3 end`,
    [asked.conversationId, me, asked.runtimeTaskId ?? null, asked.requestKey ?? null],
  )
  if (!row) {
    const gone = mustSteer ? undefined : await findGone({ asked, me, platform })
    if (gone) return gone
    throw unknown()
  }
  if (mustSteer && !row.steers) throw refuse('Управлять этой задачей может только тот, кто её начал.')
  return row
}

/** It went with the room's history: a page that still follows it, and would for ever, hears that it is over. */
async function findGone({ asked, me, platform }: Run): Promise<SeenRow | undefined> {
  const { data: id } = z.uuid().safeParse(asked.runtimeTaskId)
  if (!id || (await platform.query('select from private.ai_tasks where id = $1', [id])).length)
    return undefined
  return {
    id,
    conversation_id: asked.conversationId,
    owner_id: me,
    request_key: asked.requestKey ?? '',
    run_id: null,
    status: 'cancelled',
    revision: LAST_REVISION,
    plan_version: 1,
    budget_eur: 0,
    cost_eur: 0,
    card: null,
    lease: null,
    failures: 0,
    created_at: new Date().toISOString(),
    delivered: false,
    images: null,
    succeeded: 0,
    failed: 0,
    lost: null,
  }
}

const answerOf = async (run: Run, id: string) => {
  const row = await findTask({ ...run, asked: { ...run.asked, runtimeTaskId: id } }, false)
  return snapshotOf(run.platform, row, run.asked.locale)
}

/** Begins to work and answers soon: whatever takes longer goes on behind the answer. */
async function answerSoon(run: Run, id: string) {
  const done = work(run.platform, id)
  run.platform.afterwards(() => done)
  await Promise.race([done.catch(() => {}), new Promise((resolve) => setTimeout(resolve, ANSWER_MS))])
  return answerOf(run, id)
}

const countTask = ({ me, platform }: Run) =>
  countAttempt(
    platform,
    { [`ai-task:${me}`]: TASKS_AN_HOUR },
    { within: '1 hour', refusal: 'Слишком много задач за час. Продолжите немного позже.' },
  ).catch((error: unknown) => {
    // 429 would read as "the Brain goes on"
    throw error instanceof Refusal ? refuse(error.message) : error
  })

const file = z.record(z.string(), z.unknown())
/** What a new task is made from. Anything else would only be found out later, again and again. */
const wish = z.object({
  prompt: z.string().max(32_000),
  requestKey: z.string().min(1).max(200),
  locale: z.string().max(50).default('ru'),
  context: z
    .array(
      z.object({
        role: z.enum(['assistant', 'user']),
        sender: z.string(),
        text: z.string(),
        attachment: z
          .object({ kind: z.string(), mimeType: z.string(), fileName: z.string().optional() })
          .optional(),
      }),
    )
    .default([]),
  requestedAgentId: z.string().max(200).optional(),
  providerConnectionId: z.string().max(200).optional(),
  images: z.array(file).optional(),
  documents: z.array(file).optional(),
})

/** A new task, or the one that this request has made already. */
export async function start(run: Run): Promise<AiRunResult> {
  const { asked, me, platform } = run
  const { data: wished } = wish.safeParse(asked)
  if (!wished) throw refuse('Запрос неполный.')
  const { prompt, context, requestKey, locale, providerConnectionId, requestedAgentId } = wished
  const { conversationId } = asked
  if (asked.videoJobId) throw refuse('К серверу пока не подключён сервис видео.')
  const [{ made, lacksFiles, strategy, agent }] = await platform.query<{
    made: string | null
    lacksFiles: boolean
    strategy: unknown
    agent: string | null
  }>(
    `select t.id as made, t.status = 'queued' and t.due_at > now() as "lacksFiles", b.model_strategy as strategy,
      a.template_id as agent
    from (select) one left join private.ai_tasks t on t.owner_id = $1 and t.request_key = $2
    left join public.ai_room_brains b on b.conversation_id = $3
    left join private.room_agents a on a.conversation_id = $3 and a.template_id = $4`,
    [me, requestKey, conversationId, requestedAgentId ?? null],
  )
  if (made) return lacksFiles ? beginWith(run, made, filesIn(asked)) : answerSoon(run, made)

  // refuses when there is none: a task without a model would only wait
  await chooseModel(platform, {
    owner: me,
    connectionId: providerConnectionId,
    strategy: readStrategy(strategy),
    taskTypes: [],
    locale,
  })
  await countTask(run)
  const files = filesIn(asked)
  const said = await hear(platform, files, locale)
  const log = newLog({
    prompt: said ?? prompt,
    context: newest(context),
    requestedAgentId: agent ?? undefined,
    providerConnectionId,
  })
  const [task] = await platform.query<{ id: string }>(
    // begun once its files are there; if whoever brings them dies, it doesn't wait for them for ever
    `insert into private.ai_tasks (conversation_id, owner_id, request_key, budget_eur, card, log, due_at)
    values ($1, $2, $3, $4, $5, $6, now() + make_interval(mins => $7)) on conflict (owner_id, request_key) do nothing returning id`,
    [
      conversationId,
      me,
      requestKey,
      Number(platform.setting('TALVEK_AI_BUDGET')) || 1,
      await sealCard(platform.vault, { ...emptyCard(locale), transcript: said }),
      await sealLog(platform.vault, log),
      files.length && FILES_MINUTES,
    ],
  )
  // another request with this key was a moment faster
  if (!task) return snapshotOf(platform, await findTask(run, false))
  return files.length ? beginWith(run, task.id, files) : answerSoon(run, task.id)
}

async function beginWith(run: Run, id: string, files: NewFile[]): Promise<AiRunResult> {
  const { keep } = createFiles(run.platform)
  for (const file of files) await keep(id, 'input', file)
  await run.platform.query(
    `update private.ai_tasks set due_at = now() where id = $1 and status = 'queued' and due_at > now()`,
    [id],
  )
  return answerSoon(run, id)
}

/** Whoever looks also keeps it going: a service that was killed leaves tasks that are due. */
export async function poll(run: Run): Promise<AiRunResult> {
  const row = await findTask(run, false)
  if (isWorking(row.status)) run.platform.afterwards(() => work(run.platform, row.id))
  return snapshotOf(run.platform, row, run.asked.locale)
}

export const inspect = async (run: Run): Promise<AiRunResult> =>
  run.asked.runtimeTaskId ? snapshotOf(run.platform, await findTask(run, false), run.asked.locale) : empty

/** A person's word to a task: said again, it changes nothing a second time. */
export async function speakTo(run: Run): Promise<AiRunResult> {
  const { asked, me, platform } = run
  const { id } = await findTask(run, true)
  const { commandId, expectedRevision } = asked
  if (!commandId) throw refuse('Запрос неполный.')
  // another goal is as much work as another task
  if (asked.taskCommand?.kind === 'amend') await countTask(run)
  const store = createStore(platform)
  const goesOn = await platform.transaction(async (query) => {
    const [row] = await query<TaskRow>(
      `select ${store.columns} from private.ai_tasks where id = $1 for update`,
      [id],
    )
    if (!row) throw unknown()
    const { locale: _, ...wish } = asked
    const [{ command: taken }] = await query<{ command: string }>(
      'select private.take_command($1, $2, $3) as command',
      [commandId, me, JSON.stringify(wish)],
    )
    if (taken === 'again') return false
    if (taken === 'other') throw conflict('Это действие уже было другим. Повторите его.')
    if ((expectedRevision ?? 0) > row.revision) throw conflict('Задача изменилась. Посмотрите её ещё раз.')
    const task: Task = await store.open(row)
    const speak = { answer_question: answerQuestion, command }[asked.runtimeDecision as 'command'] ?? decide
    const next = speak(task, asked)
    const hasWords = !!asked.questionAnswer || asked.taskCommand?.kind === 'amend'
    if (hasWords && me !== task.owner_id) task.log.person = me
    if (asked.taskCommand) await createFiles({ ...platform, query }).change(id, asked.taskCommand)
    if (!next) {
      await query(
        'update private.ai_tasks set budget_eur = $2, revision = revision + 1 where id = $1 and budget_eur <> $2',
        [id, task.budget_eur],
      )
      return false
    }
    // whoever works on it finds the lease gone, and drops what it has
    await store.write(query, task, next)
    return next.dueMs !== null
  })
  if (!goesOn) return answerOf(run, id)
  // who posts answers by themselves also looks for them: what people say now shouldn't wait for what it leads to
  if (!asked.textDeliveryVersion) return answerSoon(run, id)
  platform.afterwards(() => work(platform, id))
  return answerOf(run, id)
}

/** One's own tasks and those that run by schedule, open ones first. */
export async function listTasks({ asked, me, platform }: Run): Promise<AiRunResult> {
  const { conversationId, taskCursor, includeMemberActivity, locale } = asked
  const from = Math.max(0, Math.trunc(Number(taskCursor ?? 0)) || 0)
  const rows = await platform.query<SeenRow>(
    `select ${seen} from private.ai_tasks t
    where ${visible}
    order by private.is_over(t.status), t.created_at desc, t.id limit ${PAGE + 1} offset $3`,
    [conversationId, me, from],
  )
  const memberActivity = includeMemberActivity ? await others({ asked, me, platform }) : undefined
  return {
    ...empty,
    taskSnapshots: await Promise.all(rows.slice(0, PAGE).map((row) => snapshotOf(platform, row, locale))),
    nextTaskCursor: rows.length > PAGE ? String(from + PAGE) : null,
    ...(memberActivity && { memberActivity }),
  }
}

/** That others' agents are at work, without a word of what about. */
async function others({ asked, me, platform }: Run): Promise<BrainRuntime[]> {
  const rows = await platform.query<Pick<SeenRow, 'id' | 'revision' | 'plan_version' | 'status'>>(
    `select id, revision, plan_version, status from private.ai_tasks
    where conversation_id = $1 and owner_id <> $2 and run_id is null and due_at is not null
    order by created_at desc limit 20`,
    [asked.conversationId, me],
  )
  return rows
    .filter(({ status }) => isWorking(status))
    .map(({ id, revision, plan_version, status }) => ({
      version: '3',
      taskId: id,
      revision,
      planVersion: plan_version,
      status,
      budgetEur: 0,
      usage: { estimatedCostEur: 0 },
    }))
}
