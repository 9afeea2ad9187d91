import { useEffect, useLayoutEffect, useRef, useState, type ReactNode } from 'react'
import css from './Modal.module.css'

type Props = {
  visible: boolean
  /** The Escape key. The modal stays until the caller hides it. */
  onRequestClose?: (() => void) | undefined
  children: ReactNode
  label?: string | undefined
  role?: 'dialog' | 'alertdialog'
}

/**
 * Lies over everything, dims it and keeps the focus inside: the browser's own modal does that, and gives the
 * focus back afterwards. Whatever carries `data-autofocus` is focused first.
 */
export function Modal({ visible, ...rest }: Props) {
  const [leaving, setLeaving] = useState(false)
  const [wasVisible, setWasVisible] = useState(visible)
  if (wasVisible !== visible) {
    setWasVisible(visible)
    setLeaving(!visible)
  }
  return visible || leaving ? (
    <MountedModal {...rest} visible={visible} onGone={() => setLeaving(false)} />
  ) : null
}

function MountedModal({
  visible,
  onRequestClose,
  onGone,
  children,
  label,
  role = 'dialog',
}: Props & { onGone: () => void }) {
  const dialog = useRef<HTMLDialogElement>(null)

  useLayoutEffect(() => {
    const element = dialog.current!
    if (!visible) return element.close()
    element.showModal()
    element.querySelector<HTMLElement>('[data-autofocus]')?.focus()
    return undefined
  }, [visible])

  useEffect(() => {
    if (visible) return undefined
    let current = true
    const fades = dialog.current!.getAnimations().map((fade) => fade.finished)
    void Promise.allSettled(fades).then(() => current && onGone())
    return () => {
      current = false
    }
  }, [visible, onGone])

  return (
    <dialog
      ref={dialog}
      role={role}
      aria-label={label}
      // The browser would close it by itself; here the caller decides.
      closedby="none"
      tabIndex={-1}
      className={css.modal}
      onKeyDown={(event) => {
        event.stopPropagation() // what lies below must not hear keys meant for the modal
        if (event.key !== 'Escape' || event.nativeEvent.isComposing) return
        event.preventDefault()
        if (visible) onRequestClose?.()
      }}
    >
      {children}
    </dialog>
  )
}
