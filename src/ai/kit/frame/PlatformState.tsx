/*
 * Fills the place of missing content with a picture, a title, a sentence and perhaps a button.
 * While `loading`, a spinner takes the icon's place and the block is marked as busy.
 */
import { Icon, type IconDrawing, Spinner } from '../../../ui/index.ts'
import { PrimaryButton } from '../controls/PrimaryButton.tsx'
import css from './PlatformState.module.css'

type Props = {
  icon: IconDrawing
  title: string
  description: string
  actionLabel?: string | undefined
  /**
   * Needs `actionLabel` beside it: with only one of the two no button is drawn.
   */
  onAction?: (() => void) | undefined
  loading?: boolean
}

/** Stands where there is nothing to show: not yet, not any more, or not at all. */
export const PlatformState = ({
  icon,
  title,
  description,
  actionLabel,
  onAction,
  loading = false,
}: Props) => (
  <div className={css.state} role="status" aria-busy={loading || undefined}>
    <span className={css.tile}>{loading ? <Spinner size={24} /> : <Icon icon={icon} size={27} />}</span>
    <h2>{title}</h2>
    <p>{description}</p>
    {actionLabel && onAction && (
      <div className={css.action}>
        <PrimaryButton secondary label={actionLabel} onPress={onAction} />
      </div>
    )}
  </div>
)
