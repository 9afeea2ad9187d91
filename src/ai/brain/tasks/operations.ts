/*
 * Builds the requests with which a room lists, reads, steers and answers its tasks, all sent
 * through the one `call` it is given. Each operation splits its argument into the place, which
 * `ask` turns into the common part of the request, and the fields of its own. Nothing is kept
 * between calls: the caller brings the cursor, the command id and the revision it expects.
 */
import type {
  AiRunRequest,
  AiRunResult,
  BrainQuestionAnswer,
  BrainTaskCommand,
} from '../../../../supabase/functions/_brain/rules/wire.ts'
import type { CallAgentRun } from '../call.ts'

type Place = { conversationId: string; locale: string; signal?: AbortSignal }
type Word = Place & { taskId: string; commandId: string; expectedRevision: number }
export type BrainTaskResponse =
  | ({ kind: 'answer' } & BrainQuestionAnswer)
  | {
      kind: 'review'
      approve: boolean
      reviewId: string
      reviewKind: 'plan' | 'action'
      planVersion: number
      scopeHash: string
    }

export type TaskOperations = ReturnType<typeof createTaskOperations>

/** Reading, steering and answering the tasks that the service keeps. */
export function createTaskOperations(call: CallAgentRun) {
  // `body` is spread last, so an operation can override the empty prompt and the other common
  // fields.
  const ask = (
    { conversationId, locale, signal }: Place,
    body: Partial<AiRunRequest>,
  ): Promise<AiRunResult> => call({ conversationId, prompt: '', locale, ...body }, locale, signal)

  return {
    // Member activity is asked for with the first page alone; a request with a cursor leaves it
    // out.
    listDurableRoomTasks: ({ cursor, ...place }: Place & { cursor?: string }) =>
      ask(place, {
        runtimeDecision: 'inspect_tasks',
        includeMemberActivity: !cursor,
        ...(cursor && { taskCursor: cursor }),
      }),

    readDurableBrainTask: ({ taskId, ...place }: Place & { taskId: string }) =>
      ask(place, { runtimeTaskId: taskId, runtimeDecision: 'poll' }),

    controlDurableBrainTask: ({
      taskId,
      commandId,
      expectedRevision,
      command,
      ...place
    }: Word & { command: BrainTaskCommand }) =>
      ask(place, {
        runtimeTaskId: taskId,
        runtimeDecision: 'command',
        textDeliveryVersion: 1,
        commandId,
        expectedRevision,
        taskCommand: command,
      }),

    /** Of a request that hasn't told yet which task it has become. */
    cancelRequest: ({ requestKey, ...place }: Place & { requestKey: string }) =>
      ask(place, {
        requestKey,
        runtimeDecision: 'command',
        commandId: crypto.randomUUID(),
        taskCommand: { kind: 'cancel' },
      }),

    // The decision isn't set here: `decisionOf` supplies it along with the fields that belong to
    // it.
    respondDurableBrainTask: ({
      taskId,
      commandId,
      expectedRevision,
      response,
      ...place
    }: Word & { response: BrainTaskResponse }) =>
      ask(place, {
        runtimeTaskId: taskId,
        textDeliveryVersion: 1,
        commandId,
        expectedRevision,
        ...decisionOf(response),
      }),

    inspectLegacyBrainTask: ({ taskId, ...place }: Place & { taskId: string }) =>
      ask(place, { context: [], runtimeTaskId: taskId, runtimeDecision: 'inspect' }),
  }
}

function decisionOf(response: BrainTaskResponse): Partial<AiRunRequest> {
  if (response.kind === 'answer') {
    const { questionId, version, optionIds, text } = response
    return { runtimeDecision: 'answer_question', questionAnswer: { questionId, version, optionIds, text } }
  }
  const { approve, reviewId, reviewKind, planVersion, scopeHash } = response
  // Only a yes depends on the kind: a plan gives "confirm_plan", an action "approve_action". A no
  // is "reject" for both.
  const agreed = reviewKind === 'plan' ? 'confirm_plan' : 'approve_action'
  return {
    runtimeDecision: approve ? agreed : 'reject',
    runtimeApprovalId: reviewId,
    planVersion,
    scopeHash,
  }
}
