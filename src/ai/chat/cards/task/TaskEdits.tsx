/*
 * Shows the links for changing goal and budget, each one only if its callback is given. They come
 * in a fragment without a box of their own, so they line up with whatever else the caller puts in
 * the row.
 */
import { useTranslation } from '../../../../i18n/index.ts'
import { Button } from '../../../../ui/index.ts'
import card from '../card.module.css'
import type { BrainTaskCardProps } from './BrainTaskCard.tsx'

/** Ways to another goal and another budget, as far as the task takes them. */
export function TaskEdits({
  onAmend,
  onBudget,
  disabled,
}: Pick<BrainTaskCardProps, 'onAmend' | 'onBudget'> & { disabled: boolean }) {
  const { t } = useTranslation()
  // Both links share one look and are switched off together.
  const link = { look: 'plain', className: card.link, disabled } as const
  return (
    <>
      {onAmend && (
        <Button {...link} onPress={onAmend}>
          {t('brainTask.editGoal')}
        </Button>
      )}
      {onBudget && (
        <Button {...link} onPress={onBudget}>
          {t('brainTask.editBudget')}
        </Button>
      )}
    </>
  )
}
