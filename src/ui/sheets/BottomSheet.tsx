import type { ReactNode } from 'react'
import { Modal, type ModalMoments } from '../Modal.tsx'
import css from './BottomSheet.module.css'
import { DraggableSheet } from './DraggableSheet.tsx'

type Props = ModalMoments & {
  visible: boolean
  label: string
  onClose: () => void
  /** Neither the Escape key, nor the ground around the sheet, nor a drag closes it. */
  busy?: boolean
  dragHeading?: boolean
  className?: string | undefined
  testID?: string | undefined
  children: ReactNode
}

/** What the sheets share: a dimmed ground that closes when pressed, and a panel that rises from the lower edge. */
export function BottomSheet({
  visible,
  label,
  onClose,
  onShown,
  onGone,
  busy = false,
  className,
  ...sheet
}: Props) {
  const close = () => !busy && onClose()
  return (
    <Modal visible={visible} label={label} onRequestClose={close} onShown={onShown} onGone={onGone}>
      <div className={css.ground}>
        <Backdrop onPress={close} />
        <DraggableSheet
          {...sheet}
          visible={visible}
          disabled={busy}
          onClose={onClose}
          className={className ? `${css.sheet} ${className}` : css.sheet}
        />
      </div>
    </Modal>
  )
}

/** For the mouse alone: the keyboard has Escape and the sheet's own buttons. */
export function Backdrop({ onPress }: { onPress: () => void }) {
  return <div className={css.backdrop} aria-hidden onClick={onPress} />
}
