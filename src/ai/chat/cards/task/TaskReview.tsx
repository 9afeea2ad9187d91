/*
 * Turns a task's review into the approval that ApprovalMessageCard shows, and its decision back
 * into a yes or no for the caller. An expired review says so in place of its description and can't
 * be approved. Embedded in TaskDetails it has neither a close button nor edit links, since the
 * head and the controls there offer them.
 */
import type { BrainReview } from '../../../../../supabase/functions/_brain/rules/wire.ts'
import { useTranslation } from '../../../../i18n/index.ts'
import { ApprovalMessageCard } from '../questions/ApprovalMessageCard.tsx'
import type { BrainTaskCardProps } from './BrainTaskCard.tsx'
import { TaskEdits } from './TaskEdits.tsx'

type Props = BrainTaskCardProps & { review: BrainReview; title: string; disabled: boolean; embedded: boolean }

/** The plan or the action that a task waits with. */
export function TaskReview({
  snapshot,
  roomId,
  review,
  title,
  disabled,
  embedded,
  onReview,
  onDetails,
  onDismiss,
  onAmend,
  onBudget,
}: Props) {
  const { t } = useTranslation()
  const { runtime, plan, finalAnswer } = snapshot
  // A plan is shown as low risk with its number of steps, and is confirmed. Any other review is
  // shown as high risk without details, and is allowed.
  const isPlan = review.kind === 'plan'
  return (
    <ApprovalMessageCard
      approval={{
        id: review.id,
        roomId,
        agentId: 'ruvo-brain',
        taskId: runtime.taskId,
        title,
        description: review.expired ? t('brainTask.reviewExpired') : finalAnswer || title,
        details: isPlan
          ? [{ label: t('aiPlatform.chat.steps'), value: String(plan?.steps.length ?? 0) }]
          : [],
        riskLevel: isPlan ? 'low' : 'high',
        status: 'pending',
        requestedAt: '',
      }}
      busy={disabled}
      embedded={embedded}
      approveDisabled={review.expired}
      approveLabel={t(isPlan ? 'brainTask.confirmPlan' : 'brainTask.allowAction')}
      onResolve={(decision) => onReview(decision === 'approved')}
      onDetails={onDetails}
      onClose={embedded ? undefined : onDismiss}
      closeLabel={t('brainTask.stopAndDismiss')}
    >
      {!embedded && <TaskEdits disabled={disabled} onAmend={onAmend} onBudget={onBudget} />}
    </ApprovalMessageCard>
  )
}
