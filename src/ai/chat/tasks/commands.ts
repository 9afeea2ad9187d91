// What people do with the tasks of an open room: one command at a time for each task, and none said twice.
import { createStore } from 'zustand/vanilla'
import type {
  AiRunResult,
  BrainInputRequest,
  BrainTaskCommand,
  BrainTaskSnapshot,
} from '../../../../supabase/functions/_brain/rules/wire.ts'
import type { i18n } from '../../../i18n/index.ts'
import { dismissBrainTaskCard } from '../../brain/tasks/cards.ts'
import type { TaskOperations } from '../../brain/tasks/operations.ts'
import type { RoomPlace } from '../place.ts'
import { type ReviewCard, questionKeyOf, type TaskBoard } from './board.ts'

export type QuestionAnswer = { optionIds: string[]; text: string }
/** What rides along when a decision is said through the composer. */
export type RuntimeOptions = Partial<
  Pick<Parameters<TaskOperations['respondDurableBrainTask']>[0], 'commandId' | 'expectedRevision'>
> & {
  runtimeTaskId: string
  runtimeDecision: 'reject' | 'confirm_plan' | 'approve_action' | 'answer_question'
  runtimeApprovalId?: string
  requestKey?: string
  planVersion?: number
  scopeHash?: string
  questionAnswer?: { questionId: string; version: number; optionIds: string[]; text: string }
}

export type TaskCommands = ReturnType<typeof createTaskCommands>
type State = {
  busyTasks: ReadonlySet<string>
  busyQuestions: ReadonlySet<string>
  dismissed: ReadonlySet<string>
}

/**
 * Typed text wins over chosen options. Otherwise the labels follow the order of the ids, so two
 * options read "A, B", and an id without an option is left out.
 */
export const answerTextOf = ({ options }: BrainInputRequest, { optionIds, text }: QuestionAnswer) =>
  text || optionIds.flatMap((id) => options.find((option) => option.id === id)?.label ?? []).join(', ')

export function createTaskCommands({
  place,
  board,
  operations,
  closeWaitingQuestion,
  rememberDismissed,
  sendText,
  untilHeard,
  submit,
  showAlert,
  t,
}: {
  place: RoomPlace
  board: TaskBoard
  operations: Pick<
    TaskOperations,
    'controlDurableBrainTask' | 'respondDurableBrainTask' | 'readDurableBrainTask'
  >
  closeWaitingQuestion: (question: {
    roomId: string
    taskId: string
    questionId: string
    version: number
    commandId: string
  }) => Promise<unknown>
  rememberDismissed: (taskId: string) => Promise<void>
  sendText: (text: string) => Promise<void>
  /** Goes on while there is no way to the agents. */
  untilHeard: <Reply>(run: AbortController, say: () => Promise<Reply>) => Promise<Reply>
  /** Says it in the room, and has it done by a request of its own. */
  submit: (text: string, options: RuntimeOptions) => Promise<void>
  showAlert: (title: string, message: string) => void
  t: typeof i18n.t
}) {
  const store = createStore<State>(() => ({
    busyTasks: new Set(),
    busyQuestions: new Set(),
    dismissed: new Set(),
  }))
  const { getState, setState } = store
  /** By what is said: saying it again repeats it under its own number. */
  const commandIds = new Map<string, string>()
  // Holds task ids while a task is being closed and question keys while one is being answered. A
  // closing task thus blocks answers to all its questions.
  const pending = new Set<string>()

  // Copies the set before changing it, so that the store sees a new value.
  const mark = (name: keyof State, id: string, isIn: boolean) =>
    setState((state) => {
      const next = new Set(state[name])
      if (isIn) next.add(id)
      else next.delete(id)
      return { [name]: next }
    })
  // An id outlives a failed try, so the second try is sent as the same command and not as a new
  // one.
  const idFor = (what: string) => {
    const id = commandIds.get(what) ?? crypto.randomUUID()
    commandIds.set(what, id)
    return id
  }

  // Runs one action for a task and marks the task busy meanwhile. Failures end here in an alert;
  // the promise doesn't pass them on.
  async function once(
    taskId: string | undefined,
    action: (signal: AbortSignal, run: AbortController) => Promise<void>,
  ) {
    // A command for a busy task, or for a room that isn't on the screen, is dropped without a
    // word.
    if (!taskId || !place.current() || getState().busyTasks.has(taskId)) return
    mark('busyTasks', taskId, true)
    const run = new AbortController()
    const forget = place.scope.watch(run)
    // The task can become free before its command ends. With a command given at revision 5, a 6 on
    // the board frees it and a second command may start; without this flag the end of the first
    // would take away the second's mark.
    let isFree = false
    const free = () => {
      if (!isFree) mark('busyTasks', taskId, false)
      isFree = true
    }
    // The reply may come only with the next answer of a model. A task that has moved on takes the next command.
    const revision = board.latest(taskId)?.runtime.revision ?? 0
    const stopListening = board.store.subscribe(() => {
      if ((board.latest(taskId)?.runtime.revision ?? 0) > revision) free()
    })
    try {
      await action(run.signal, run)
    } catch (error) {
      // After an abort or once the room is gone nobody waits for this command, so there is no
      // alert. The cleanup below still runs.
      if (run.signal.aborted || !place.current()) return
      // often somebody has decided elsewhere: their card shows what is true now
      void readAgain(taskId)
      const message = error instanceof Error ? error.message : ''
      showAlert(
        t('common.error'),
        message === 'brain_card_cancel_unconfirmed'
          ? t('brainTask.cancelUnconfirmed')
          : message || t('brainTask.status.failed'),
      )
    } finally {
      forget()
      stopListening()
      free()
    }
  }

  async function readAgain(taskId: string) {
    const { roomId: conversationId } = place
    const read = { conversationId, locale: place.locale(), taskId }
    // A failed read is let go, since the alert for the command itself already tells of trouble.
    await operations.readDurableBrainTask(read).then(board.apply, () => {})
  }

  async function control(
    { runtime }: BrainTaskSnapshot,
    command: BrainTaskCommand,
    signal: AbortSignal,
    commandId: string = crypto.randomUUID(),
  ): Promise<AiRunResult> {
    // The revision is that of the snapshot the person acted on, not the newest on the board, so
    // the service can tell when the decision was made on something old.
    const reply = await operations.controlDurableBrainTask({
      conversationId: place.roomId,
      locale: place.locale(),
      signal,
      taskId: runtime.taskId,
      commandId,
      expectedRevision: runtime.revision,
      command,
    })
    // After an abort the reply still goes back to the caller, but no longer to the board.
    if (!signal.aborted) board.apply(reply)
    return reply
  }

  async function respond(
    snapshot: BrainTaskSnapshot,
    response: Parameters<TaskOperations['respondDurableBrainTask']>[0]['response'],
    words: string,
  ) {
    const { taskId, revision } = snapshot.runtime
    await once(taskId, async (signal, run) => {
      // Built once, outside the function given to `untilHeard`, so that repeated tries carry the
      // same command id.
      const word = {
        conversationId: place.roomId,
        locale: place.locale(),
        signal,
        taskId,
        commandId: crypto.randomUUID(),
        expectedRevision: revision,
        response,
      }
      const reply = await untilHeard(run, () => operations.respondDurableBrainTask(word))
      // Without this check, words would still be posted in a room that the person has left.
      if (signal.aborted) return
      board.apply(reply)
      await sendText(words).catch(() => {}) // the task has heard it; the room may read it later
    })
  }

  function steer(snapshot: BrainTaskSnapshot, kind: 'pause' | 'resume' | 'cancel', run: AbortController) {
    // Chosen before `untilHeard` for the same reason as in `respond`; inside `control` each try
    // would get a new one.
    const commandId = crypto.randomUUID()
    return untilHeard(run, () => control(snapshot, { kind }, run.signal, commandId))
  }

  return {
    store,
    once,
    control,

    steer: (snapshot: BrainTaskSnapshot, kind: 'pause' | 'resume' | 'cancel') =>
      once(snapshot.runtime.taskId, async (_, run) => {
        // This is the function above, not the method of the same name, which would find the task
        // busy and do nothing.
        await steer(snapshot, kind, run)
      }),

    /** Stops the task when it isn't over, and takes its card away for good. */
    dismiss: (snapshot: BrainTaskSnapshot) =>
      once(snapshot.runtime.taskId, (signal, run) =>
        dismissBrainTaskCard({
          snapshot,
          // Runs within the `once` that is already open, so cancelling and taking the card away
          // count as one command.
          cancel: () => steer(snapshot, 'cancel', run),
          async persist(taskId) {
            // Asked again after the write, because the person may have left the room while it was
            // under way.
            const goesOn = () => !signal.aborted && place.current()
            // Written down first, then hidden: when the write fails, the card stays and `once`
            // shows the error.
            if (goesOn()) await rememberDismissed(taskId)
            if (goesOn()) mark('dismissed', taskId, true)
          },
        }),
      ),

    // Replaces the whole set, so a caller who wants to keep earlier ones has to pass them along.
    dismissed: (taskIds: Iterable<string>) => setState({ dismissed: new Set(taskIds) }),

    answer: (snapshot: BrainTaskSnapshot, request: BrainInputRequest, answer: QuestionAnswer) =>
      respond(
        snapshot,
        { kind: 'answer', questionId: request.questionId!, version: request.version, ...answer },
        answerTextOf(request, answer),
      ),

    async review(snapshot: BrainTaskSnapshot, approve: boolean) {
      const { review } = snapshot
      // An expired review can still be rejected, but not approved.
      if (!review || (approve && review.expired)) return
      const { id: reviewId, kind: reviewKind, planVersion, scopeHash } = review
      const response = { kind: 'review' as const, approve, reviewId, reviewKind, planVersion, scopeHash }
      await respond(snapshot, response, t(approve ? 'aiPlatform.chat.approve' : 'aiPlatform.chat.reject'))
    },

    /** Of cards that stand by themselves: the decision is said in the room, too. */
    async resolveBrainReview(card: ReviewCard, decision: 'approved' | 'rejected') {
      const { taskId, kind, approvalId, taskRevision, planVersion, scopeHash } = card
      const isAgreed = decision === 'approved'
      // Before the request, so that the card is gone at once and a reply that still shows the old
      // review doesn't restore it.
      board.resolve(taskId)
      // A refusal is 'reject' for both kinds; only consent tells a plan from an action.
      await submit(t(isAgreed ? 'aiPlatform.chat.approve' : 'aiPlatform.chat.reject'), {
        runtimeTaskId: taskId,
        runtimeDecision: isAgreed ? (kind === 'plan' ? 'confirm_plan' : 'approve_action') : 'reject',
        ...(approvalId && { runtimeApprovalId: approvalId }),
        ...(taskRevision && {
          commandId: crypto.randomUUID(),
          expectedRevision: taskRevision,
          planVersion,
          scopeHash,
        }),
      })
    },

    async closeBrainQuestionTask(request: BrainInputRequest) {
      const { taskId, questionId, version } = request
      const key = questionKeyOf(request)
      // An answer under way to this question blocks closing, as does another closing of the same
      // task from a different question.
      const isTaken = getState().busyQuestions.has(key) || pending.has(taskId) || board.closed.has(taskId)
      if (!questionId || !version || isTaken || !place.current()) return
      pending.add(taskId)
      mark('busyQuestions', key, true)
      try {
        // The text "close" keeps this id apart from those of answers to the same question.
        const commandId = idFor(`close ${key}`)
        await closeWaitingQuestion({ roomId: place.roomId, taskId, questionId, version, commandId })
        // Closed on the board only after the service has agreed; after a failure the question
        // stays and can be closed again.
        if (place.current()) board.close(taskId)
      } catch {
        if (place.current()) showAlert(t('common.error'), t('brainTask.questionCloseError'))
      } finally {
        pending.delete(taskId)
        mark('busyQuestions', key, false)
      }
    },

    async answerBrainQuestion(request: BrainInputRequest, answer: QuestionAnswer) {
      const { taskId, questionId, version, taskRevision } = request
      const key = questionKeyOf(request)
      const isTaken =
        pending.has(key) || pending.has(taskId) || board.consumed.has(key) || board.closed.has(taskId)
      if (!questionId || !version || isTaken || !place.current()) return
      const { optionIds, text } = answer
      // The options are sorted for the key alone: choosing b then a repeats the command of a then
      // b, while other text makes a new one. What is sent keeps the order of choice.
      const commandId = idFor(JSON.stringify([key, optionIds.toSorted(), text]))
      pending.add(key)
      mark('busyQuestions', key, true)
      // Puts the questions of this task first while its answer is on the way.
      board.activate(taskId)
      try {
        await submit(answerTextOf(request, answer), {
          runtimeTaskId: taskId,
          runtimeDecision: 'answer_question',
          commandId,
          requestKey: `question-${commandId}`,
          expectedRevision: taskRevision,
          questionAnswer: { questionId, version, optionIds, text },
        })
      } finally {
        // No catch here, so a failed submit reaches the caller, with the question free for another
        // try.
        pending.delete(key)
        mark('busyQuestions', key, false)
      }
    },
  }
}
