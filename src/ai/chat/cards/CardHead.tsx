/*
 * Draws the top row that cards share: an icon tile coloured by tone, the caller's words and, if
 * `onClose` is given, a button to close.
 */
import { close } from 'ionicons/icons'
import type { ReactNode } from 'react'
import { Icon, IconButton, type IconDrawing } from '../../../ui/index.ts'
import css from './card.module.css'

type Props = {
  icon: IconDrawing
  tone?: 'quiet' | 'good' | 'warning' | 'bad' | undefined
  children: ReactNode
  /** Takes the card away. */
  onClose?: (() => void) | undefined
  /**
   * The close button's label. It is empty by default, so pass it together with `onClose`.
   */
  closeLabel?: string
  disabled?: boolean
}

export const CardHead = ({ icon, tone, children, onClose, closeLabel = '', disabled }: Props) => (
  <header className={css.head}>
    <span className={css.tile} data-tone={tone}>
      <Icon icon={icon} />
    </span>
    <div className={css.words}>{children}</div>
    {onClose && (
      <IconButton
        icon={close}
        label={closeLabel}
        disabled={disabled}
        className={css.close}
        onPress={onClose}
      />
    )}
  </header>
)
