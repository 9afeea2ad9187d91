// What an open AI room shows of its tasks: the newest word on each, and the cards of those that ask for something.
import { createStore } from 'zustand/vanilla'
import type {
  AiRunResult,
  BrainInputRequest,
  BrainTaskSnapshot,
} from '../../../../supabase/functions/_brain/rules/wire.ts'
import { type AiRoomRunScope, forgetBrainTaskSnapshot, rememberBrainTaskSnapshot } from '../../brain/runs.ts'
import type { AiRoomViewScope } from '../../brain/view.ts'

/** A plan or an action that waits for a person. */
export type ReviewCard = {
  taskId: string
  kind: 'plan' | 'action'
  title: string
  description: string
  stepCount: number
  approvalId?: string
  toolKey?: string
  /**
   * Missing when the task came without a review. Such a card goes with the next list that is up to
   * date, and its decision is sent without an expected revision.
   */
  taskRevision?: number
  planVersion?: number
  scopeHash?: string
}

export type TaskBoardState = {
  /** In the order in which they first appeared. */
  snapshots: readonly BrainTaskSnapshot[]
  questions: readonly BrainInputRequest[]
  reviews: readonly ReviewCard[]
  /** Their review was just answered: what still shows it is old. */
  resolving: ReadonlySet<string>
  /** Whose questions stand first. */
  activeTaskId: string | null
}

export type TaskBoard = ReturnType<typeof createTaskBoard>

/** A new version of a question is another one: it begins with an empty answer. */
export const questionKeyOf = ({ taskId, questionId, version }: BrainInputRequest) =>
  `${taskId}:${questionId}:${version}`

/**
 * These statuses lift the mark of a review that was just answered, even when the revision is not
 * new.
 */
const ENDS_REVIEW: readonly string[] = ['completed', 'blocked', 'cancelled', 'waiting_input']
/**
 * While that mark stands, a reply with one of these statuses still shows the old review, and its
 * card is held back.
 */
const REVIEWED: readonly string[] = ['plan_ready', 'waiting_approval']

/**
 * Gives a new set and leaves the one in the store untouched, so that subscribers can tell old from
 * new.
 */
const without = <T>(set: ReadonlySet<T>, value: T) => new Set([...set].filter((one) => one !== value))

export function createTaskBoard({
  roomId,
  scope,
  view,
  token,
}: {
  roomId: string
  scope: AiRoomRunScope
  view: AiRoomViewScope
  token: symbol
}) {
  const store = createStore<TaskBoardState>(() => ({
    snapshots: [],
    questions: [],
    reviews: [],
    resolving: new Set(),
    activeTaskId: null,
  }))
  const { getState, setState } = store
  /** Closed from a question in this view: no word of theirs counts any more. */
  const closed = new Set<string>()
  /** Answered, or found to have changed. */
  const consumed = new Set<string>()

  const dropQuestions = (ids: ReadonlySet<string>) =>
    setState(({ questions }) => ({ questions: questions.filter(({ taskId }) => !ids.has(taskId)) }))
  const dropReview = (id: string) =>
    setState(({ reviews }) => ({ reviews: reviews.filter(({ taskId }) => taskId !== id) }))

  function show(snapshot: BrainTaskSnapshot) {
    const { taskId } = snapshot.runtime
    setState(({ snapshots }) => ({
      snapshots: snapshots.some((one) => one.runtime.taskId === taskId)
        ? snapshots.map((one) => (one.runtime.taskId === taskId ? snapshot : one))
        : [...snapshots, snapshot],
    }))
  }

  // Takes one reply through three gates: closed tasks, stale revisions and reviews just answered.
  // What gets through replaces the task's cards: open questions, or else at most one review.
  function applyOne(reply: AiRunResult) {
    const { runtime, inputRequest, inputRequests, review, plan, approval, finalAnswer } = reply
    if (!runtime?.taskId || closed.has(runtime.taskId)) return
    const { taskId, revision } = runtime
    const status: string = runtime.status
    // Other versions skip the order of revisions and don't enter the list of snapshots, but they
    // can still bring questions and reviews.
    if (runtime.version === '3') {
      const word = view.acceptRevision(token, taskId, revision)
      if (word === 'stale') return
      // A repeated revision goes on without lifting the mark. After `resolve` at revision 2,
      // another 2 brings no card back, but a 3 does.
      if (word === 'new') setState(({ resolving }) => ({ resolving: without(resolving, taskId) }))
      show(reply as BrainTaskSnapshot)
    }
    if (ENDS_REVIEW.includes(status)) setState(({ resolving }) => ({ resolving: without(resolving, taskId) }))
    if (getState().resolving.has(taskId) && REVIEWED.includes(status)) return dropReview(taskId)

    if (status === 'waiting_input' && inputRequest) {
      // A reply may name one question or several; those already answered, or of closed tasks, are
      // left out.
      const open = (inputRequests ?? [inputRequest]).filter(
        (request) => !closed.has(request.taskId) && !consumed.has(questionKeyOf(request)),
      )
      if (!open.length) return
      dropReview(taskId)
      // A request carries a task id of its own, so the old questions of those tasks go as well, or
      // they would stand there twice.
      dropQuestions(new Set([taskId, ...open.map((request) => request.taskId)]))
      setState(({ questions }) => ({ questions: [...questions, ...open] }))
      return
    }
    // Reached when the task isn't waiting for an answer: what it asked before no longer holds.
    dropQuestions(new Set([taskId]))
    // Without a review this is undefined, and spreading it below adds nothing. With one, its id
    // takes the place of the approval's id on an action card.
    const asked = review && {
      approvalId: review.id,
      taskRevision: revision,
      planVersion: review.planVersion,
      scopeHash: review.scopeHash,
    }
    dropReview(taskId)
    // A plan goes before an action. Status 'plan_ready' is enough for a plan card; under another
    // status the review has to be of kind 'plan'.
    const card: ReviewCard | undefined =
      plan && (status === 'plan_ready' || review?.kind === 'plan')
        ? {
            taskId,
            kind: 'plan',
            title: plan.summary,
            description: finalAnswer,
            stepCount: plan.steps.length,
            ...asked,
          }
        : approval && (status === 'waiting_approval' || review?.kind === 'action')
          ? {
              taskId,
              kind: 'action',
              title: approval.summary,
              description: finalAnswer,
              stepCount: 1,
              toolKey: approval.toolKey,
              approvalId: approval.id,
              ...asked,
            }
          : undefined
    // The old card was dropped above, so a renewed one moves to the end.
    if (card) setState(({ reviews }) => ({ reviews: [...reviews, card] }))
  }

  return {
    store,
    closed,
    consumed,

    /** One reply, or a list of tasks. `final`: the end of a request of this page. */
    apply(reply: AiRunResult, final = false) {
      if (!scope.current()) return
      const { taskSnapshots, runtime } = reply
      // Replies are remembered before the view is asked, so a room that has left the screen finds
      // them when it opens again.
      for (const snapshot of taskSnapshots ?? (runtime ? [reply as BrainTaskSnapshot] : [])) {
        rememberBrainTaskSnapshot(roomId, snapshot, scope)
      }
      if (!view.owns(token)) return
      if (final && runtime?.taskId) setState({ activeTaskId: runtime.taskId })
      if (!taskSnapshots) return applyOne(reply)
      // One task behind the view is enough to make the list old: with revision 5 accepted, a list
      // that still says 4 clears no cards.
      const isOld = taskSnapshots.some(({ runtime: one }) => one.revision < view.revision(one.taskId))
      if (!isOld) {
        // Cards without a revision can't be compared with later words, so a list that is up to
        // date sweeps them away and brings back those that still hold.
        setState(({ questions, reviews }) => ({
          questions: questions.filter(({ taskRevision }) => taskRevision),
          reviews: reviews.filter(({ taskRevision }) => taskRevision),
        }))
      }
      taskSnapshots.forEach(applyOne)
    },

    /** The newest that is known of a task. */
    latest: (taskId: string) => getState().snapshots.find(({ runtime }) => runtime.taskId === taskId),

    // The mark outlives the card: it stays until a new revision or a status that ends reviews, so
    // that a late reply can't bring the card back.
    resolve(taskId: string) {
      setState(({ resolving }) => ({ resolving: new Set([...resolving, taskId]) }))
      dropReview(taskId)
    },

    // The snapshot stays in the list as it last was; later replies on the task are turned away in
    // `applyOne`.
    close(taskId: string) {
      closed.add(taskId)
      dropQuestions(new Set([taskId]))
      dropReview(taskId)
      if (getState().activeTaskId === taskId) setState({ activeTaskId: null })
    },

    /** The service has forgotten it: its words go from here, too. */
    forget(taskId: string) {
      // Must go from the cache too, or the next opening of the room would show the task again.
      // Unlike `close`, this leaves no mark.
      forgetBrainTaskSnapshot(roomId, taskId, scope)
      dropQuestions(new Set([taskId]))
      dropReview(taskId)
      setState(({ snapshots }) => ({
        snapshots: snapshots.filter(({ runtime }) => runtime.taskId !== taskId),
      }))
    },

    consume(request: BrainInputRequest) {
      // The version is part of the key: with version 1 answered, version 2 of the same question
      // still appears.
      const key = questionKeyOf(request)
      consumed.add(key)
      setState(({ questions }) => ({ questions: questions.filter((one) => questionKeyOf(one) !== key) }))
    },

    activate: (activeTaskId: string) => setState({ activeTaskId }),
  }
}
