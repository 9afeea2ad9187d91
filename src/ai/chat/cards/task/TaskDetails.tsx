/*
 * Draws the whole card of a task: a head with icon and status, the answer and notes on delivery,
 * then the questions and the decision that the caller has made ready, and the controls while the
 * task isn't over. Which icon and tone the head gets comes from a table by status. Parts that the
 * decision already tells are left out above it, so that nothing stands on the card twice.
 */
import {
  alertCircleOutline,
  ban,
  checkmarkCircle,
  closeCircle,
  pause,
  refresh,
  sparkles,
} from 'ionicons/icons'
import { useId, type ComponentProps, type ReactNode } from 'react'
import type { BrainTaskStatus } from '../../../../../supabase/functions/_brain/rules/wire.ts'
import { FormattedMessageText } from '../../../../chat/bubble/text/FormattedMessageText.tsx'
import { useTranslation } from '../../../../i18n/index.ts'
import { Button } from '../../../../ui/index.ts'
import { isTerminalBrainTask } from '../../../brain/tasks/cards.ts'
import { CardHead } from '../CardHead.tsx'
import card from '../card.module.css'
import type { BrainTaskCardProps } from './BrainTaskCard.tsx'
import { TaskControls } from './TaskControls.tsx'
import css from './TaskDetails.module.css'

type Look = Pick<ComponentProps<typeof CardHead>, 'icon' | 'tone'>

/**
 * A status that isn't listed gets the sparkles and no tone of its own, so a new status works
 * without an entry here.
 */
const looks: Partial<Record<BrainTaskStatus, Look>> = {
  paused: { icon: pause, tone: 'quiet' },
  uncertain: { icon: alertCircleOutline, tone: 'warning' },
  completed: { icon: checkmarkCircle, tone: 'good' },
  partial: { icon: checkmarkCircle, tone: 'warning' },
  failed: { icon: closeCircle, tone: 'bad' },
  cancelled: { icon: ban, tone: 'quiet' },
}

/** A task in full: how it stands, what came of it, what it asks, and all that can be done about it. */
export function TaskDetails(
  props: BrainTaskCardProps & { disabled: boolean; questions: ReactNode; decision: ReactNode },
) {
  const { t } = useTranslation()
  // Ties the section to its heading for screen readers. It differs from card to card, so several
  // of them can stand on one page.
  const id = useId()
  const {
    snapshot,
    compact = false,
    disabled,
    imageDelivery,
    onDismiss,
    onRetryImage,
    questions,
    decision,
  } = props
  const { runtime, plan, finalAnswer, priorWork } = snapshot
  const { status } = runtime
  // Decides two things: whether closing the card is worded as dismissing or as stopping too, and
  // whether there are controls at all.
  const isOver = isTerminalBrainTask(snapshot)
  // The node itself is the sign. While it is there, the head falls back to the general title and
  // the final answer is hidden, because TaskReview shows both the summary and the answer, or that
  // the review has expired.
  const isToldBelow = !!decision // what is to be decided names the plan, and why

  return (
    <section aria-labelledby={id} className={card.card}>
      <div className={card.part}>
        <CardHead
          {...(looks[status] ?? { icon: sparkles })}
          onClose={onDismiss}
          closeLabel={t(isOver ? 'brainTask.dismiss' : 'brainTask.stopAndDismiss')}
          disabled={disabled}
        >
          <h3 id={id}>{(!compact && !isToldBelow && plan?.summary) || t('brainTask.title')}</h3>
          <p role="status" className={css.status} data-status={status}>
            {t(`brainTask.status.${status}`)}
          </p>
        </CardHead>
        {finalAnswer && !isToldBelow && (
          <div className={css.answer}>
            <FormattedMessageText text={finalAnswer} />
          </div>
        )}
        {priorWork && <p className={card.note}>{t('brainTask.priorWork', priorWork)}</p>}
        {imageDelivery && imageDelivery !== 'checking' && (
          <p role="status" className={card.note}>
            {t(`brainTask.imageDelivery.${imageDelivery}`)}
          </p>
        )}
        {imageDelivery === 'unavailable' && onRetryImage && (
          <Button look="plain" icon={refresh} className={css.retry} onPress={onRetryImage}>
            {t('brainTask.retryImageDelivery')}
          </Button>
        )}
        {status === 'cancelled' && <p className={card.note}>{t('brainTask.externalEffects')}</p>}
      </div>
      {questions}
      {decision}
      {!isOver && <TaskControls {...props} />}
    </section>
  )
}
