/*
 * Asks for a decision in a bottom sheet: a message, whatever content the caller adds, a confirm
 * button and a cancel button. `tone` settles the default icon, the look of the confirm button and
 * which button carries `data-autofocus`: confirm for `primary`, cancel for `danger`. Nothing here
 * hides the sheet; the buttons call back, and the caller turns `visible` false.
 */
import { send, trashOutline } from 'ionicons/icons'
import type { ReactNode } from 'react'
import { Button } from '../controls/Button.tsx'
import { Icon, type IconDrawing } from '../Icon.tsx'
import type { ModalMoments } from '../Modal.tsx'
import { BottomSheet } from './BottomSheet.tsx'
import css from './ConfirmSheet.module.css'
import { SheetCancelButton } from './SheetCancelButton.tsx'

type Props = ModalMoments & {
  visible: boolean
  title: string
  message: string
  confirmLabel: string
  /**
   * While true, the cancel button is disabled too, and BottomSheet ignores Escape, the ground and
   * drags.
   */
  busy?: boolean
  tone?: 'danger' | 'primary'
  icon?: IconDrawing
  onClose: () => void
  onConfirm: () => void
  /** What is decided on, word for word. */
  children?: ReactNode
}

export function ConfirmSheet({
  visible,
  title,
  message,
  confirmLabel,
  busy = false,
  tone = 'danger',
  icon = tone === 'primary' ? send : trashOutline,
  onClose,
  onConfirm,
  children,
  ...moments
}: Props) {
  return (
    <BottomSheet
      {...moments}
      visible={visible}
      label={title}
      busy={busy}
      onClose={onClose}
      className={css.sheet}
    >
      <div className={css[tone]}>
        <span className={css.tile}>
          <Icon icon={icon} size={24} />
        </span>
        <h2>{title}</h2>
        <p>{message}</p>
      </div>
      {children}
      <Button
        look={tone === 'primary' ? 'primary' : 'destroy'}
        icon={icon}
        busy={busy}
        className={css.confirm}
        data-autofocus={tone === 'primary' || undefined}
        onPress={onConfirm}
      >
        {confirmLabel}
      </Button>
      {/* Enter destroys nothing. */}
      <SheetCancelButton data-autofocus={tone === 'danger' || undefined} disabled={busy} onClose={onClose} />
    </BottomSheet>
  )
}
