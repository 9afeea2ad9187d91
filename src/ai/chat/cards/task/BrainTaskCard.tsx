/*
 * Chooses what a task looks like from its status and from where it is shown, and leaves the
 * drawing to other components. The checks run from the narrowest form to the widest: nothing, a
 * delivery notice, a working row, questions, a decision, and last the full details. In the chat
 * (compact) the first form that fits is returned alone. Elsewhere the working row stands above
 * TaskDetails, which gets the questions and the decision as ready nodes.
 */
import type { ReactNode } from 'react'
import type {
  BrainInputRequest,
  BrainTaskSnapshot,
} from '../../../../../supabase/functions/_brain/rules/wire.ts'
import { useTranslation } from '../../../../i18n/index.ts'
import type { Message } from '../../../../messaging/index.ts'
import { isWorking } from '../../../../../supabase/functions/_brain/rules/statuses.ts'
import { type ImageDeliveryStatus, isTerminalBrainTask } from '../../../brain/tasks/cards.ts'
import { questionKeyOf } from '../../tasks/board.ts'
import type { QuestionAnswer } from '../../tasks/commands.ts'
import card from '../card.module.css'
import { InputChoiceMessageCard } from '../questions/InputChoiceMessageCard.tsx'
import type { QuestionAttachments } from '../questions/QuestionMedia.tsx'
import { AiThinkingRow } from '../thinking/AiThinkingRow.tsx'
import { brainActivityText } from './activityText.ts'
import { DeliveryNotice } from './DeliveryNotice.tsx'
import { TaskDetails } from './TaskDetails.tsx'
import { TaskReview } from './TaskReview.tsx'

/**
 * What a caller's own renderWorking gets to draw with. While stopping is true, stop should not be
 * offered, which is also how the default row treats it.
 */
export type WorkingRow = { stop: () => void; stopping: boolean; title: string; hint: string }

export type BrainTaskCardProps = {
  snapshot: BrainTaskSnapshot
  roomId: string
  /** A command for this task is on its way. */
  busy: boolean
  /** In the chat: as short as it can be. */
  compact?: boolean
  /** In the task history: finished ones are shown, too. */
  history?: boolean
  renderWorking?: (row: WorkingRow) => ReactNode
  onDismiss?: (() => void) | undefined
  onControl: (kind: 'pause' | 'resume' | 'cancel') => void
  onAnswer: (request: BrainInputRequest, answer: QuestionAnswer) => void
  onReview: (approve: boolean) => void
  onDetails: () => void
  onRestoreInputs?: (() => void) | undefined
  onAmend?: (() => void) | undefined
  onBudget?: (() => void) | undefined
  imageDelivery?: ImageDeliveryStatus | undefined
  onRetryImage?: (() => void) | undefined
  textDeliveryPending?: boolean
  textDeliveryFailed?: boolean
  onRetryText?: (() => void) | undefined
  attachments?: QuestionAttachments | undefined
  onOpenAttachment?: ((message: Message) => void) | undefined
}

const ownRow = ({ stop, stopping, title, hint }: WorkingRow) => (
  <AiThinkingRow item={{ plaintext: title }} hintOverride={hint} stopping={stopping} onStop={stop} />
)

/** One task of the Brain, in the form that its state asks for. */
export function BrainTaskCard(props: BrainTaskCardProps) {
  const { t } = useTranslation()
  const { snapshot, busy, compact = false, history = false, imageDelivery, renderWorking = ownRow } = props
  const { runtime } = snapshot
  // From here on a runtime with a task id is certain, and the components below read it without
  // checking again.
  if (!runtime?.taskId || runtime.version !== '3') return null
  if (isTerminalBrainTask(snapshot) && !history) return <DeliveryNotice {...props} />

  // Without a revision the controls are off just as they are while a command is on its way.
  const isOff = busy || !runtime.revision
  // Where the caller can dismiss the card, stopping goes through that; otherwise it sends a cancel
  // command.
  const stop = props.onDismiss ?? (() => props.onControl('cancel'))
  // An image that couldn't be delivered takes the working row away. In the chat that row would be
  // returned alone, and the retry button in TaskDetails would never be reached.
  const working =
    isWorking(runtime.status) && imageDelivery !== 'unavailable'
      ? renderWorking({ stop, stopping: isOff, ...brainActivityText(snapshot, t) })
      : null
  if (compact && working) return working

  // The single request stands in when the list is undefined. A list that is there but empty stays
  // empty, and then nothing is asked.
  const { inputRequest, inputRequests = inputRequest ? [inputRequest] : [] } = snapshot
  const isAsking = runtime.status === 'waiting_input' && inputRequests.length > 0
  const questions = (onCloseTask?: () => void) =>
    isAsking &&
    inputRequests.map((request) => (
      <InputChoiceMessageCard
        key={questionKeyOf(request)}
        embedded
        request={request}
        busy={isOff}
        attachments={props.attachments}
        onOpenAttachment={props.onOpenAttachment}
        onSelect={() => {}}
        onAnswer={(answer) => props.onAnswer(request, answer)}
        onCloseTask={onCloseTask}
      />
    ))
  if (compact && isAsking) return <div className={card.card}>{questions(stop)}</div>

  // A review counts only while the task waits for approval, and it needs a summary as its title:
  // the plan's for a plan, the approval's for anything else. Without one there is no decision, and
  // the task falls through to its details.
  const review = runtime.status === 'waiting_approval' ? snapshot.review : undefined
  const reviewTitle = review?.kind === 'plan' ? snapshot.plan?.summary : snapshot.approval?.summary
  const decision = review && reviewTitle && (
    <TaskReview {...props} review={review} title={reviewTitle} disabled={isOff} embedded={!compact} />
  )
  if (compact && decision) return decision

  return (
    <>
      {working}
      <TaskDetails {...props} disabled={isOff} questions={questions()} decision={decision} />
    </>
  )
}
