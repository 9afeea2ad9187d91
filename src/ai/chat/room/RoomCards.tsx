/*
 * Turns the room's stores into one column of cards: tasks, then reviews and questions that belong
 * to no kept task, then proposals, with thinking rows and the task editor after it. RoomCards
 * picks and sorts what is shown; Task, Review and Question fit one item each to its card and send
 * presses back to the room's commands, answers, editors or pictures. Whether the history is open
 * changes both which tasks appear and how their cards look.
 */
import { useMemo } from 'react'
import { useStore } from 'zustand'
import type {
  BrainInputRequest,
  BrainTaskSnapshot,
} from '../../../../supabase/functions/_brain/rules/wire.ts'
import { useTranslation } from '../../../i18n/index.ts'
import { type Message, useMessengerState } from '../../../messaging/index.ts'
import { brainAgent } from '../../brain/brainAgent.ts'
import { isTerminalBrainTask, showBrainTaskCard } from '../../brain/tasks/cards.ts'
import {
  AiThinkingRow,
  ApprovalMessageCard,
  type QuestionAttachments,
  BrainTaskCard,
  InputChoiceMessageCard,
  QuestionCards,
} from '../cards/index.ts'
import { ProposalCards } from '../proposals/index.ts'
import { questionKeyOf, type ReviewCard } from '../tasks/board.ts'
import { HistoryHead, MoreTasks } from './History.tsx'
import type { OpenAiRoom } from './openAiRoom.ts'
import css from './RoomCards.module.css'
import { PicturesNotice } from './PicturesNotice.tsx'
import { TaskEditorSheet } from './TaskEditorSheet.tsx'
import { ThinkingRows, useThinking } from './ThinkingRows.tsx'
import { useLatePicture } from './useLatePicture.ts'
import { useUntilAnswered } from './useUntilAnswered.ts'

/**
 * One shared array for rooms without messages. A new [] in the selector would differ on each call,
 * look like a change to the store hook and make useMemo below run again.
 */
const NO_MESSAGES: readonly Message[] = []

/** What agents ask, plan and work on: between the messages and the composer. */
export function RoomCards({ room }: { room: OpenAiRoom }) {
  const { board, commands, answers, automation, history, requests } = room
  const { snapshots, questions, reviews, activeTaskId } = useStore(board.store)
  const { dismissed } = useStore(commands.store)
  const states = useStore(answers.store, (state) => state.states)
  const automated = useStore(automation.store, ({ status }) => status?.workflowTaskIds)
  const pictures = useStore(room.pictures.store, (state) => state.tasks)
  const { isOpen } = useStore(history)
  // Only whether anything is thinking matters here; it keeps the proposals busy meanwhile.
  const isAtWork = !!useThinking(room.place.roomId, useStore(requests.store).running)

  // Dismissal is checked first and counts for finished tasks only: a finished one that was put
  // away stays hidden even if its answer is pending or failed, while a dismissed id whose task
  // still runs can be shown.
  const shown = snapshots.filter((snapshot) => {
    const { taskId } = snapshot.runtime
    if (isTerminalBrainTask(snapshot) && dismissed.has(taskId)) return false
    const state = states.get(taskId)
    // A task whose answer is still pending or has failed keeps its card whatever showBrainTaskCard
    // says, so that its delivery state and the retry stay within reach.
    return (
      state === 'pending' ||
      state === 'failed' ||
      showBrainTaskCard(snapshot, isOpen, pictures.get(taskId), automated?.includes(taskId))
    )
  })
  // toSorted leaves the filtered list as it is and keeps the order within a rank: tasks A, B, C, D
  // with ranks 1, 2, 0, 1 come out as C, A, D, B.
  const tasks = shown.toSorted((a, b) => rankOf(a) - rankOf(b))
  const attachments = useAttachments(room.place.roomId, questions)
  // Those of kept tasks are part of their cards.
  const loneReviews = reviews.filter(({ taskRevision }) => !taskRevision)
  const loneQuestions = questions.filter(({ taskRevision }) => !taskRevision)

  return (
    <>
      <div className={css.cards}>
        {isOpen && <HistoryHead room={room} isEmpty={!tasks.length} />}
        {tasks.map((snapshot) => (
          <Task key={snapshot.runtime.taskId} room={room} snapshot={snapshot} attachments={attachments} />
        ))}
        {isOpen && <MoreTasks room={room} />}
        <PicturesNotice room={room} told={new Set(shown.map(({ runtime }) => runtime.taskId))} />
        {loneReviews.map((card) => (
          <Review key={card.taskId} room={room} card={card} />
        ))}
        {!!loneQuestions.length && (
          <QuestionCards
            requests={loneQuestions}
            activeTaskId={activeTaskId}
            renderQuestion={(request) => <Question room={room} request={request} attachments={attachments} />}
          />
        )}
        <ProposalCards proposals={room.proposals} busy={isAtWork} />
      </div>
      <ThinkingRows room={room} />
      <TaskEditorSheet editors={room.editors} commands={commands} />
    </>
  )
}

/** First those that wait for a person, then those at work, then the finished ones. */
const rankOf = (snapshot: BrainTaskSnapshot) => {
  // Being finished is tested before open questions, so a finished task that still carries a review
  // or a request ranks 2 and not 0.
  if (isTerminalBrainTask(snapshot)) return 2
  return snapshot.review || snapshot.inputRequest || snapshot.inputRequests?.length ? 0 : 1
}

type TaskProps = { room: OpenAiRoom; snapshot: BrainTaskSnapshot; attachments: QuestionAttachments }

/**
 * Shows one task as a card, or as a mere thinking row while its answer is on the way. It looks up
 * the task's busy mark, answer and picture by taskId, so these must share the snapshot's id.
 */
function Task({ room, snapshot, attachments }: TaskProps) {
  const { t } = useTranslation()
  const { place, commands, answers, editors, history } = room
  const { taskId } = snapshot.runtime
  const isBusy = useStore(commands.store, ({ busyTasks }) => busyTasks.has(taskId))
  const answer = useStore(answers.store, ({ states }) => states.get(taskId))
  const picture = useStore(room.pictures.store, ({ tasks }) => tasks.get(taskId))
  const { isOpen } = useStore(history)
  const { plan, finalAnswer } = snapshot
  const latePicture = useLatePicture(place.roomId, picture)
  // While the answer is on its way and the history is closed, atWork takes the snapshot's place on
  // the card if there is one. With the history open, the card gets the real snapshot.
  const { isMissing, isOnItsWay, atWork } = useUntilAnswered(place.roomId, snapshot, answer)

  // This return has to stay below the hooks above: the same task can switch between row and card
  // from one render to the next.
  if (isOnItsWay && !isOpen && !atWork) {
    const title = `${brainAgent(t).name}: ${t('aiPlatform.chat.progress.working')}`
    return <AiThinkingRow item={{ plaintext: title }} />
  }

  function showDetails() {
    // Steps become lines such as '1. Collect data'. Without a plan this is undefined, and the
    // filter below drops it along with a missing final answer, so no blank lines are left over.
    const steps = plan?.steps.map(({ position, title }) => `${position}. ${title}`).join('\n')
    room.showAlert(plan?.summary || t('brainTask.title'), [steps, finalAnswer].filter(Boolean).join('\n\n'))
  }

  return (
    <BrainTaskCard
      snapshot={(isOnItsWay && !isOpen && atWork) || snapshot}
      roomId={place.roomId}
      busy={isBusy}
      compact={!isOpen}
      history={isOpen}
      onDismiss={() => void commands.dismiss(snapshot)}
      onControl={(kind) => void commands.steer(snapshot, kind)}
      onAnswer={(request, words) => void commands.answer(snapshot, request, words)}
      onReview={(approve) => void commands.review(snapshot, approve)}
      onDetails={showDetails}
      onRestoreInputs={() => void editors.restoreInputs(snapshot)}
      onAmend={() => editors.editGoal(snapshot)}
      onBudget={() => editors.editBudget(snapshot)}
      textDeliveryPending={isMissing}
      textDeliveryFailed={answer === 'failed'}
      onRetryText={() => answers.retry(taskId)}
      imageDelivery={isOpen ? picture : latePicture}
      onRetryImage={() => room.pictures.retry(taskId)}
      attachments={attachments}
      onOpenAttachment={room.openMessage}
    />
  )
}

/**
 * Fits a review without a kept task to the general approval card. Plans and tool actions share it
 * and differ in risk level and button text.
 */
function Review({ room, card }: { room: OpenAiRoom; card: ReviewCard }) {
  const { t } = useTranslation()
  const { taskId, kind, title, description, stepCount, approvalId, toolKey } = card
  // A card without an approvalId gets an id made from its task, such as 'plan:42' for task 42. The
  // tool's row appears only if there is a toolKey.
  const isPlan = kind === 'plan'
  return (
    <ApprovalMessageCard
      approval={{
        id: approvalId ?? `plan:${taskId}`,
        roomId: room.place.roomId,
        agentId: 'ruvo-brain',
        taskId,
        title,
        description: description || title,
        details: [
          { label: t('aiPlatform.chat.steps'), value: String(stepCount) },
          ...(toolKey ? [{ label: t('aiPlatform.chat.tool'), value: toolKey }] : []),
        ],
        riskLevel: isPlan ? 'low' : 'high',
        status: 'pending',
        requestedAt: '',
      }}
      busy={false}
      approveLabel={t(isPlan ? 'aiPlatform.chat.confirmPlan' : 'aiPlatform.chat.allowAction')}
      onResolve={(decision) => void room.commands.resolveBrainReview(card, decision)}
      onDetails={() => room.showAlert(title, description)}
    />
  )
}

/**
 * Picking an option sends its label into the room through room.say, whereas an answer given on the
 * card goes to the commands along with the request.
 */
function Question({
  room,
  request,
  attachments,
}: {
  room: OpenAiRoom
  request: BrainInputRequest
  attachments: QuestionAttachments
}) {
  const { commands } = room
  const isBusy = useStore(commands.store, ({ busyQuestions }) => busyQuestions.has(questionKeyOf(request)))
  return (
    <InputChoiceMessageCard
      request={request}
      busy={isBusy}
      attachments={attachments}
      onOpenAttachment={room.openMessage}
      onSelect={({ label }) => void room.say(label)}
      onAnswer={(answer) => void commands.answerBrainQuestion(request, answer)}
      onCloseTask={() => void commands.closeBrainQuestionTask(request)}
    />
  )
}

/** The room's photos and videos that options point to. */
function useAttachments(roomId: string, questions: readonly BrainInputRequest[]): QuestionAttachments {
  // Subscribes to this room's messages, so an attachment that loads later still finds its way into
  // the map.
  const messages = useMessengerState((state) => state.messages[roomId] ?? NO_MESSAGES)
  return useMemo(() => {
    // Options may come without attachmentIds, hence the default; the set takes an id once even if
    // several options name it.
    const ids = new Set(
      questions.flatMap(({ options }) => options.flatMap(({ attachmentIds = [] }) => attachmentIds)),
    )
    // The messages are walked only if some option points to one. Ids whose message isn't loaded
    // have no entry, so readers of the map must expect gaps.
    return new Map(ids.size ? messages.flatMap((one) => (ids.has(one.id) ? [[one.id, one]] : [])) : [])
  }, [messages, questions])
}
