/*
 * Lays out the buttons for a task that is still open: pause or resume, stop, restoring inputs, and
 * the links to goal and budget. At most one button is filled, and it goes to whatever holds a
 * paused task up first. An uncertain task gets a shorter set, without pause or resume.
 */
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
  // Restoring needs a paused task, at least one image or document to bring back, and a caller that
  // can do it.
  const canRestore =
    isPaused &&
    !!(inputRestoration?.images.length || inputRestoration?.documents?.length) &&
    !!onRestoreInputs
  const budget = status === 'uncertain' ? undefined : onBudget
  // Reaching the budget exactly counts as spent: 5 of 5 does, 4.99 of 5 doesn't. A cost that isn't
  // known compares as false.
  const isSpent = isPaused && !!budget && usage?.estimatedCostEur >= budgetEur

  const stop = (
    <Button look="muted" className={css.stop} disabled={disabled} onPress={() => onControl('cancel')}>
      {t('brainTask.stop')}
    </Button>
  )
  // When the budget is spent, its button stands in the first line, so the link to the same thing
  // is left out here.
  const edits = <TaskEdits disabled={disabled} onAmend={onAmend} onBudget={isSpent ? undefined : budget} />
  if (status === 'uncertain') {
    return (
      <div className={card.steps}>
        <div className={card.row}>
          {edits}
          {stop}
        </div>
      </div>
    )
  }

  // The filled look passes down in the order budget, restore, resume. A paused task with a spent
  // budget and lost inputs has a filled budget button and two quiet ones; with neither, resume is
  // filled.
  const main = { className: card.button, disabled } as const
  const other = { look: 'muted', className: card.quiet, disabled } as const
  const isFull = canRestore || isSpent // the first line, without the way to stop
  return (
    <div className={card.steps}>
      <div className={card.row}>
        {isSpent && (
          <Button {...main} icon={walletOutline} onPress={onBudget}>
            {t('brainTask.editBudget')}
          </Button>
        )}
        {canRestore && (
          <Button {...(isSpent ? other : main)} icon={attachOutline} onPress={onRestoreInputs}>
            {t('brainTask.restoreInputs')}
          </Button>
        )}
        {isPaused ? (
          <Button {...(isFull ? other : main)} icon={play} onPress={() => onControl('resume')}>
            {t('brainTask.resume')}
          </Button>
        ) : (
          <Button {...other} icon={pause} onPress={() => onControl('pause')}>
            {t('brainTask.pause')}
          </Button>
        )}
        {!isFull && stop}
      </div>
      <div className={card.row}>
        {edits}
        {isFull && stop}
      </div>
      {status === 'waiting_external' && <p className={css.effects}>{t('brainTask.externalEffects')}</p>}
    </div>
  )
}
