// What a room does by itself, told as messages that nobody wrote: put together from the runs of its workflow.
import { BRAIN } from '../../../supabase/functions/_brain/rules/brain.ts'
import type { Message } from '../../messaging/index.ts'
import type { RoomWorkflowRun } from '../data/records/index.ts'
import type { ActiveWorkflow } from '../data/roomBrain/runs.ts'

/**
 * An ordinary chat message with marks of its own; the literal `workflowEvent: true` tells it apart
 * from what people write.
 */
export type AutomationMessage = Message & {
  workflowEvent: true
  /** Their cards would say the same. */
  workflowTaskIds?: string[]
  /** The last run waits for a person, or was stopped. */
  needsAttention?: boolean
}

/**
 * Every language has to bring every phrase, or it doesn't compile.
 */
type Words = Record<
  | 'defaultTitle'
  | 'running'
  | 'planning'
  | 'executing'
  | 'totals'
  | 'completed'
  | 'waiting'
  | 'blocked'
  | 'ignored'
  | 'enabled'
  | 'schedule'
  | 'event'
  | 'published'
  | 'needsReply'
  | 'stopped',
  string
>

const english: Words = {
  defaultTitle: 'Room automation',
  running: 'is running',
  planning: 'preparing the plan',
  executing: 'running the allowed actions',
  totals: 'Last 24 hours',
  completed: 'successfully processed',
  waiting: 'waiting for a reply or clarification',
  blocked: 'safely stopped',
  ignored: 'ignored by the workflow conditions',
  enabled: 'is enabled',
  schedule: 'Schedule',
  event: 'Runs when the connected service receives a new event',
  published: 'Published',
  needsReply: 'Your reply is needed',
  stopped: 'Run stopped',
}
/**
 * Partial, so that looking up a language that isn't here gives undefined and the caller has to
 * fall back to English.
 */
const languages: Partial<Record<string, Words>> = {
  ru: {
    defaultTitle: 'Автоматизация комнаты',
    running: 'выполняется',
    planning: 'подготовка плана',
    executing: 'выполнение разрешённых действий',
    totals: 'За последние 24 часа',
    completed: 'успешно обработано',
    waiting: 'ждут ответа или уточнения',
    blocked: 'безопасно остановлено',
    ignored: 'проигнорировано по условиям',
    enabled: 'включена',
    schedule: 'Расписание',
    event: 'Запускается при новом событии сервиса',
    published: 'Опубликовано',
    needsReply: 'Нужен ваш ответ',
    stopped: 'Запуск остановлен',
  },
  uk: {
    defaultTitle: 'Автоматизація кімнати',
    running: 'виконується',
    planning: 'підготовка плану',
    executing: 'виконання дозволених дій',
    totals: 'За останні 24 години',
    completed: 'успішно оброблено',
    waiting: 'очікують відповіді або уточнення',
    blocked: 'безпечно зупинено',
    ignored: 'проігноровано за умовами',
    enabled: 'увімкнена',
    schedule: 'Розклад',
    event: 'Запускається за новою подією сервісу',
    published: 'Опубліковано',
    needsReply: 'Потрібна ваша відповідь',
    stopped: 'Запуск зупинено',
  },
}

const ACTIVE = ['pending', 'running']
const STOPPED = ['blocked', 'failed']
const MOST_TIMES = 24

/**
 * A count from the free-form result of a run. What is missing or no number gives 0, a negative
 * number gives 0 and fractions are cut: "7" is 7, 2.9 is 2, -3 is 0.
 */
const countOf = ({ safe_result: result }: RoomWorkflowRun, name: string) => {
  const count = Number(result?.[name])
  return Number.isFinite(count) ? Math.max(0, Math.trunc(count)) : 0
}

/** How the room's automation stands now; nothing when it is off and rests. `runs`: of the last day, newest first. */
export function automationStatus({
  roomId,
  locale,
  runs: all,
  workflow,
}: {
  roomId: string
  locale: string
  runs: readonly RoomWorkflowRun[]
  workflow: ActiveWorkflow | undefined
}): AutomationMessage | undefined {
  // Only the language before the first hyphen counts: "ru-RU" finds `ru`, while "de" finds nothing
  // and gets English.
  const say = languages[locale.toLowerCase().split('-')[0]] ?? english
  // Without a workflow all four are undefined, and `isOn` is false.
  const { enabled, type, times, timezone } = workflow?.trigger_definition ?? {}
  const isOn = enabled === true && (type === 'schedule' || type === 'event')
  // When no workflow is given, the newest run says whose runs are told. Runs of other workflows
  // are in neither the totals nor the search for an active one.
  const workflowId = workflow?.id ?? all[0]?.workflow_id
  const runs = all.filter((run) => run.workflow_id === workflowId)
  const title = workflow?.title.trim() || say.defaultTitle

  // Two kinds of numbers meet in the totals: processed and ignored are sums of items over the
  // runs, waiting and stopped are numbers of runs. Two runs that processed 3 and 4 items add 7,
  // but two waiting runs add 2.
  const sum = (name: string) => runs.reduce((total, run) => total + countOf(run, name), 0)
  const inStatus = (...statuses: string[]) => runs.filter(({ status }) => statuses.includes(status)).length
  const totals = [
    `${say.completed} — ${sum('processedItemCount')}`,
    `${say.waiting} — ${inStatus('waiting')}`,
    `${say.blocked} — ${inStatus(...STOPPED)}`,
    `${say.ignored} — ${sum('ignoredItemCount')}`,
  ]
  const last = `${say.totals}: ${totals.join('; ')}.`

  // Shared by both kinds of status. The task ids come from all runs counted here, not only from
  // the one that the text is about; runs without a task id add none.
  const message = (id: string, createdAt: string, plaintext: string): AutomationMessage => ({
    id,
    conversationId: roomId,
    senderId: 'ruvo-workflow',
    plaintext,
    kind: 'text',
    createdAt,
    status: 'sent',
    reactions: [],
    agent: {
      ...BRAIN,
      role: '',
      model: { kind: 'tool', provider: 'ruvo', id: 'workflow' },
    },
    workflowEvent: true,
    workflowTaskIds: runs.flatMap(({ safe_result: result }) =>
      typeof result?.['runtimeTaskId'] === 'string' && result['runtimeTaskId']
        ? [result['runtimeTaskId']]
        : [],
    ),
  })

  // Looked for before `isOn` is: a run under way is told even if its workflow has been switched
  // off meanwhile or isn't given. As the newest run comes first, it wins over older active ones.
  const active = runs.find(({ status }) => ACTIVE.includes(status))
  if (active) {
    const {
      id,
      updated_at: updated,
      started_at: started,
      created_at: created,
      current_step_key: step,
    } = active
    // Any step other than "executing", a missing one too, is told as planning.
    const work = step === 'executing' ? say.executing : say.planning
    const text = `${title}: ${say.running} · ${work}\n${last}`
    // The id stays the same for the whole run, while the time moves on with each update, so it is
    // one message that changes and not a new one each time.
    return {
      ...message(`workflow-run-active:${id}`, updated || started || created, text),
      agentActivity: 'thinking',
    }
  }
  // `isOn` already implies a workflow; the second half is there for the type checker.
  if (!isOn || !workflow) return undefined

  // Only the very newest run can ask for attention. A waiting run with a completed one after it
  // leaves the state empty, and so does a newest run that belongs to another workflow.
  const newest = all[0]?.workflow_id === workflow.id ? all[0].status : ''
  const state = newest === 'waiting' ? say.needsReply : STOPPED.includes(newest) ? say.stopped : ''
  // The trigger definition isn't trusted to have the right shape: anything but a list counts as no
  // times, and entries that aren't strings are dropped.
  const listed = (Array.isArray(times) ? times : []).filter((time) => typeof time === 'string')
  const zone = typeof timezone === 'string' && timezone.trim() ? ` · ${timezone.trim()}` : ''
  const schedule =
    type === 'event' ? say.event : `${say.schedule}: ${listed.slice(0, MOST_TIMES).join(', ')}${zone}`
  const published = sum('publishedItemCount')
  // Part of the id below, so a workflow that is activated at another time gets a new message
  // instead of the old one.
  const since = workflow.activated_at ?? workflow.created_at
  const told = message(
    `workflow-enabled:${workflow.id}:${since}`,
    since,
    [
      state ? `${state} · ${title}` : `${title}: ${say.enabled}.`,
      `${published ? `${say.published} — ${published}. ` : ''}${schedule}.`,
      last,
    ].join('\n'),
  )
  return { ...told, needsAttention: !!state }
}
