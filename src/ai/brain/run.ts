/*
 * Sends one request to the agents and polls until there is a result to show. The first reply goes
 * through the task loop, which ends when the status no longer counts as working, then through the
 * film loop if films are pending, and last through a check that the promised media is there. Along
 * the way each film's stage is written to the shared media progress of the room, and callers hear
 * of task snapshots and accepted films through callbacks whose errors are swallowed.
 */
import { isWorking } from '../../../supabase/functions/_brain/rules/statuses.ts'
import type {
  AiRunMode,
  AiRunRequest,
  AiRunResult,
  BrainTaskSnapshot,
  GeneratedVideo,
} from '../../../supabase/functions/_brain/rules/wire.ts'
import type { CallAgentRun } from './call.ts'
import { isAiRunCancelled, pause } from './cancelled.ts'
import { trackMediaJobs } from './media/progress.ts'

export type AcceptedMedia = {
  model: string
  jobIds: string[]
  durationsSeconds: number[]
  explanation?: string
}
export type AiRunOptions = AiRunRequest & {
  signal?: AbortSignal
  /** Called with every reply of a task that is kept. */
  onTaskSnapshot?: (snapshot: BrainTaskSnapshot) => void
  onMediaAccepted?: (accepted: AcceptedMedia) => void
}
type Run = { request: AiRunRequest; locale: string; signal: AbortSignal | undefined; call: CallAgentRun }

const POLL_MS = 2_000
const VIDEO_POLL_MS = 5_000
const VIDEO_SPREAD_MS = 2_500
const VIDEO_POLLS = 60
const FINAL_MODES: readonly (AiRunMode | undefined)[] = ['team', 'image', 'video', 'video_batch']

/** One request to the agents of a room, followed to its end or to where a person has to act. */
export const createRunAiAgents = (call: CallAgentRun) =>
  async function runAiAgents(options: AiRunOptions): Promise<AiRunResult> {
    const { signal, onTaskSnapshot, onMediaAccepted, ...rest } = options
    const { locale = 'en' } = rest
    // Fixed here once, so that the polls below can fall back on the same key; the three named
    // fields override what the caller passed.
    const request: AiRunRequest = {
      ...rest,
      textDeliveryVersion: 1,
      background: true,
      requestKey: rest.requestKey ?? newKey(),
    }
    const run = { request, locale, signal, call }
    // Hands the reply through unchanged, so it can wrap the first call and each task poll. Replies
    // to film polls don't pass here.
    const tell = (reply: AiRunResult) => {
      if (reply.runtime?.version === '3') quietly(() => onTaskSnapshot?.(reply as BrainTaskSnapshot))
      return reply
    }

    const first = tell(await call(request, locale, signal))
    const settled = await followTask(run, first, tell)
    const result = await followVideos(run, settled, onMediaAccepted)
    // Modes outside the final list, a missing one included, become 'single'.
    const mode = FINAL_MODES.includes(result.mode) ? result.mode : 'single'
    // The first reply's transcript wins, since later replies take the place of the first one; the
    // result's own is used when the first has none.
    const { transcript = result.transcript } = first
    return check({ ...result, mode, ...(transcript !== undefined && { transcript }) })
  }

const newKey = () =>
  `client-${Date.now().toString(36)}-${Math.random().toString(36).slice(2, 10).padEnd(8, '0')}`

function quietly(tell: () => void) {
  try {
    tell()
  } catch {
    // whoever listens can't stop the run
  }
}

/**
 * Asks every two seconds while the task is in the background and working. The poll sends an empty
 * prompt and context: the task id and the key say what is meant.
 */
async function followTask(
  { request, locale, signal, call }: Run,
  first: AiRunResult,
  tell: (reply: AiRunResult) => AiRunResult,
): Promise<AiRunResult> {
  let reply = first
  while (reply.background && reply.runtime && isWorking(reply.runtime.status)) {
    await pause(POLL_MS, signal)
    const taskId = reply.runtime.taskId || request.runtimeTaskId
    const poll: AiRunRequest = {
      conversationId: request.conversationId,
      prompt: '',
      context: [],
      locale,
      requestKey: reply.requestKey ?? request.requestKey,
      ...(taskId && { runtimeTaskId: taskId }),
      runtimeDecision: 'poll',
      background: false,
    }
    try {
      reply = tell(await call(poll, locale, signal))
    } catch (error) {
      // Cancelling ends the run. After any other error the last good reply stays and is polled
      // again, two seconds here plus two at the top of the loop, so about four seconds later.
      if (isAiRunCancelled(error)) throw error
      await pause(POLL_MS, signal)
    }
  }
  return reply
}

/**
 * Records the films of a reply and waits for those still pending. Finished films are marked as
 * waiting to be posted and the reply goes back as it is.
 */
async function followVideos(run: Run, reply: AiRunResult, onAccepted: AiRunOptions['onMediaAccepted']) {
  const { request } = run
  const room = request.conversationId
  const { mode } = reply
  if (mode !== 'video_pending' && mode !== 'video_batch_pending') {
    // A film named in both fields does no harm, as progress is kept by job id.
    const made = [...(reply.videos ?? []), ...(reply.video ? [reply.video] : [])].map(({ jobId }) => jobId)
    if (made.length) trackMediaJobs(room, made, 'delivering')
    return reply
  }
  const jobs = mode === 'video_batch_pending' ? (reply.videos ?? []) : reply.video ? [reply.video] : []
  const jobIds = jobs.map(({ jobId }) => jobId)
  // Comes before the callback, so a listener that reads the progress of the room already finds
  // these jobs.
  trackMediaJobs(room, jobIds, 'generating')
  quietly(() =>
    onAccepted?.({
      model: reply.model?.id ?? reply.provider ?? '',
      jobIds,
      durationsSeconds: jobs.map(({ durationMs }) => durationMs / 1000),
      explanation: reply.mediaExplanation,
    }),
  )
  return mode === 'video_batch_pending' ? followBatch(run, reply, jobs) : followVideo(run, reply)
}

/**
 * Waits from 5 to just under 7.5 seconds: a random value of 0.5 gives 5000 + 1250 = 6250 ms. The
 * spread keeps the films of a batch from asking all at once. Sixty polls thus wait between 5 and
 * 7.5 minutes, the calls themselves not counted.
 */
const pauseForVideo = (signal: AbortSignal | undefined) =>
  pause(VIDEO_POLL_MS + Math.floor(Math.random() * VIDEO_SPREAD_MS), signal)

const askForVideo = (
  { request, locale, signal, call }: Run,
  videoJobId: string,
  requestKey = request.requestKey,
) =>
  call(
    {
      conversationId: request.conversationId,
      prompt: request.prompt,
      context: [],
      locale,
      requestKey,
      videoJobId,
      videoAction: 'poll',
    },
    locale,
    signal,
  )

/**
 * Follows the films side by side and returns those that were finished, in the order of the jobs.
 * It throws if there was no job or none succeeded.
 */
async function followBatch(run: Run, reply: AiRunResult, jobs: GeneratedVideo[]): Promise<AiRunResult> {
  if (!jobs.length) throw new Error('Сервис видео не вернул задания для пакетной генерации')
  const { request, signal } = run
  const room = request.conversationId

  async function follow({ jobId, label }: GeneratedVideo, nth: number): Promise<GeneratedVideo> {
    for (let poll = 0; poll < VIDEO_POLLS; poll++) {
      await pauseForVideo(signal)
      // Each film polls under its own key, such as 'k:video:2' for the second job of request 'k',
      // so the polls of one batch stay apart.
      const { mode, video } = await askForVideo(run, jobId, `${request.requestKey}:video:${nth}`)
      if (mode === 'video' && video) {
        trackMediaJobs(room, [jobId], 'delivering')
        // The label from the first reply outlives the poll and, unless empty, replaces the caption
        // too.
        return { ...video, ...(label && { label }), caption: label || video.caption }
      }
      if (mode !== 'video_pending')
        throw new Error('Сервис видео вернул неожиданный статус пакетного задания')
    }
    throw new Error('Пакетное видео создаётся дольше обычного')
  }

  // allSettled, because one failed film must not discard the others; the stage is set before the
  // error is passed on, as only its count survives below.
  const ends = await Promise.allSettled(
    jobs.map((job, at) =>
      follow(job, at + 1).catch((error: unknown) => {
        trackMediaJobs(room, [job.jobId], 'retrying')
        throw error
      }),
    ),
  )
  const videos = ends.flatMap((end) => (end.status === 'fulfilled' ? end.value : []))
  if (!videos.length) throw new Error('Не удалось завершить пакетную генерацию видео')
  // A missing count becomes NaN, which fails the comparison and counts as 0. With 1 failed before,
  // 3 jobs and 2 films made, the sum is 1 + 3 - 2 = 2.
  const before = Number(reply.failedVariantCount)
  const failedVariantCount = (before >= 0 ? before : 0) + ends.length - videos.length
  return { ...reply, mode: 'video_batch', videos, failedVariantCount }
}

/**
 * Polls a single film under the request's own key, up to 60 times. Unlike a task poll, one failed
 * call ends it, with the job left as 'retrying'.
 */
async function followVideo(run: Run, first: AiRunResult): Promise<AiRunResult> {
  const room = run.request.conversationId
  let reply = first
  for (let poll = 0; poll < VIDEO_POLLS && reply.mode === 'video_pending'; poll++) {
    const jobId = reply.video?.jobId
    if (!jobId) throw new Error('Сервис видео не вернул идентификатор задания')
    trackMediaJobs(room, [jobId], 'generating')
    try {
      await pauseForVideo(run.signal)
      reply = await askForVideo(run, jobId)
    } catch (error) {
      trackMediaJobs(room, [jobId], 'retrying')
      throw error
    }
  }
  const ids = reply.video ? [reply.video.jobId] : []
  // Still pending here means that the polls ran out, not that the film failed.
  if (reply.mode === 'video_pending') {
    trackMediaJobs(room, ids, 'retrying')
    throw new Error(
      'Видео ещё обрабатывается. Его состояние будет проверено автоматически; повторно запускать генерацию не нужно.',
    )
  }
  trackMediaJobs(room, ids, 'delivering')
  return reply
}

const isVideo = (video: GeneratedVideo | undefined) => !!video?.jobId && video.mimeType === 'video/mp4'

/**
 * Refuses a result whose mode promises media that it doesn't hold. Image data must be bare base64,
 * so a 'data:' prefix fails, unless an http address is given as well; one bad film refuses a whole
 * batch.
 */
function check(result: AiRunResult): AiRunResult {
  const { mode, image, video, videos } = result
  if (mode === 'image') {
    const isThere = /^[A-Za-z0-9+/]+={0,2}$/.test(image?.data ?? '') || /^https?:/i.test(image?.url ?? '')
    if (!isThere) throw new Error('Сервис изображений не вернул готовую картинку')
  }
  if (mode === 'video' && !isVideo(video)) throw new Error('Сервис видео не вернул готовый ролик')
  if (mode === 'video_batch' && !(videos?.length && videos.every(isVideo)))
    throw new Error('Сервис видео не вернул готовые ролики')
  return result
}
