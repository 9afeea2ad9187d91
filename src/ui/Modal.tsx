import {
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useRef,
  useState,
  type KeyboardEvent,
  type ReactNode,
} from 'react'
import css from './Modal.module.css'

export type ModalMoments = {
  /** It has faded in. */
  onShown?: (() => void) | undefined
  /** It has faded out, and the focus is back where it was: now something else may open. */
  onGone?: (() => void) | undefined
}

type Props = ModalMoments & {
  visible: boolean
  /** The Escape key. The modal stays until the caller hides it. */
  onRequestClose?: (() => void) | undefined
  children: ReactNode
  label?: string | undefined
  role?: 'dialog' | 'alertdialog'
  /** Without fading out. */
  closesAtOnce?: boolean
}

/**
 * Lies over everything, dims it and keeps the focus inside: the browser's own modal does that, and gives the
 * focus back afterwards. Whatever carries `data-autofocus` is focused first.
 */
export function Modal({ visible, onGone, ...rest }: Props) {
  const [leaving, setLeaving] = useState(false)
  const [wasVisible, setWasVisible] = useState(visible)
  if (wasVisible !== visible) {
    setWasVisible(visible)
    setLeaving(!visible)
  }
  const gone = () => {
    setLeaving(false)
    onGone?.()
  }
  return visible || leaving ? <MountedModal {...rest} visible={visible} onGone={gone} /> : null
}

function MountedModal({
  visible,
  onRequestClose,
  onShown,
  onGone,
  children,
  label,
  role = 'dialog',
  closesAtOnce = false,
}: Props & { onGone: () => void }) {
  const dialog = useRef<HTMLDialogElement>(null)
  const focused = useRef<Element>(undefined)

  // A screen that another one covers ends its effects. A dialog that stayed open below would keep every key and press.
  useLayoutEffect(() => {
    if (!visible) return undefined
    const element = dialog.current!
    element.showModal()
    if (focused.current instanceof HTMLElement) focused.current.focus()
    else focusFirst(element)
    return () => {
      focused.current = element.contains(document.activeElement) ? document.activeElement! : undefined
      element.close()
    }
  }, [visible])

  const settled = useEffectEvent(() => (visible ? onShown?.() : onGone()))
  useEffect(() => {
    let current = true
    const fades = dialog.current!.getAnimations().map((fade) => fade.finished)
    void Promise.allSettled(fades).then(() => current && settled())
    return () => {
      current = false
    }
  }, [visible])

  // A focused button that was switched off or taken away leaves the focus nowhere, and keys with it.
  useEffect(() => {
    if (!visible || document.activeElement !== document.body) return
    dialog.current!.focus()
    focusFirst(dialog.current!)
  })

  function press(event: KeyboardEvent<HTMLDialogElement>) {
    event.stopPropagation() // what lies below must not hear keys meant for the modal
    if (event.nativeEvent.isComposing) return
    if (event.key === 'Tab') keepInside(event)
    if (event.key !== 'Escape') return
    event.preventDefault()
    if (visible) onRequestClose?.()
  }

  return (
    <dialog
      ref={dialog}
      role={role}
      aria-label={label}
      // The browser would close it by itself; here the caller decides.
      closedby="none"
      tabIndex={-1}
      className={closesAtOnce ? css.sudden : css.modal}
      onKeyDown={press}
    >
      {children}
    </dialog>
  )
}

const focusFirst = (dialog: HTMLElement) => dialog.querySelector<HTMLElement>('[data-autofocus]')?.focus()

const reachable = 'a[href], button, input, textarea, select, [tabindex="0"]'

/** After the last control comes the first again, not the window's own buttons. */
function keepInside(event: KeyboardEvent<HTMLDialogElement>) {
  const stops = [...event.currentTarget.querySelectorAll<HTMLElement>(reachable)].filter(
    (element) => !element.matches(':disabled') && element.checkVisibility(),
  )
  const [from, to] = event.shiftKey ? [stops[0], stops.at(-1)] : [stops.at(-1), stops[0]]
  const focused = document.activeElement
  if (stops.length && focused !== from && focused !== event.currentTarget) return
  event.preventDefault()
  to?.focus()
}
