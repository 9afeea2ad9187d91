import { attachOutline, pause, play, walletOutline } from 'ionicons/icons'
import { useTranslation } from '../../../../i18n/index.ts'
import { Button } from '../../../../ui/index.ts'
import card from '../card.module.css'
import type { BrainTaskCardProps } from './BrainTaskCard.tsx'
import css from './TaskControls.module.css'
import { TaskEdits } from './TaskEdits.tsx'

/** What people can do about a task that isn't over. The filled button is what takes it further. */
export function TaskControls({
  snapshot,
  disabled,
  onControl,
  onRestoreInputs,
  onAmend,
  onBudget,
}: BrainTaskCardProps & { disabled: boolean }) {
  const { t } = useTranslation()
  const { runtime, inputRestoration } = snapshot
  const { status, budgetEur, usage } = runtime
  const isPaused = status === 'paused'
  const canRestore =
    isPaused &&
    !!(inputRestoration?.images.length || inputRestoration?.documents?.length) &&
    !!onRestoreInputs
  const budget = status === 'uncertain' ? undefined : onBudget
  const isSpent = isPaused && !!budget && usage?.estimatedCostEur >= budgetEur

  /** Where the first line is full, or would hold nothing else. */
  const isStopBelow = canRestore || isSpent || status === 'uncertain'
  const stop = (
    <Button look="muted" className={css.stop} disabled={disabled} onPress={() => onControl('cancel')}>
      {t('brainTask.stop')}
    </Button>
  )

  return (
    <>
      <div className={card.foot}>
        {isSpent && (
          <Button icon={walletOutline} className={card.button} disabled={disabled} onPress={onBudget}>
            {t('brainTask.editBudget')}
          </Button>
        )}
        {canRestore && (
          <Button
            look={isSpent ? 'muted' : 'primary'}
            icon={attachOutline}
            className={isSpent ? card.quiet : card.button}
            disabled={disabled}
            onPress={onRestoreInputs}
          >
            {t('brainTask.restoreInputs')}
          </Button>
        )}
        {isPaused ? (
          <Button
            look={isSpent || canRestore ? 'muted' : 'primary'}
            icon={play}
            className={isSpent || canRestore ? card.quiet : card.button}
            disabled={disabled}
            onPress={() => onControl('resume')}
          >
            {t('brainTask.resume')}
          </Button>
        ) : (
          status !== 'uncertain' && (
            <Button
              look="muted"
              icon={pause}
              className={card.quiet}
              disabled={disabled}
              onPress={() => onControl('pause')}
            >
              {t('brainTask.pause')}
            </Button>
          )
        )}
        {!isStopBelow && stop}
      </div>
      {(isStopBelow || onAmend || budget) && (
        <div className={isStopBelow ? css.last : css.edits}>
          <TaskEdits disabled={disabled} onAmend={onAmend} onBudget={isSpent ? undefined : budget} />
          {isStopBelow && stop}
        </div>
      )}
    </>
  )
}
