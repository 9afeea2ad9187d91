import { checkmarkCircle } from 'ionicons/icons'
import { useEffect, useImperativeHandle, useRef, useState, type Ref } from 'react'
import { Icon } from './Icon.tsx'
import css from './Toast.module.css'

const IN_MS = 140
const STAY_MS = 1800
const OUT_MS = 180

export type ToastHandle = { show(message: string): void }

type Props = {
  ref: Ref<ToastHandle>
  /** Over pictures and other dark ground. */
  dark?: boolean
  /** "above" floats over the upper edge of the element around it, "bottom" stands at its lower edge. */
  placement?: 'above' | 'bottom'
}

/** A short confirmation that goes by itself. A new one takes the place of the old. */
export function Toast({ ref, dark = false, placement = 'above' }: Props) {
  const [shown, setShown] = useState<{ message: string }>()
  const pill = useRef<HTMLParagraphElement>(null)

  useImperativeHandle(ref, () => ({ show: (message) => setShown({ message }) }), [])

  useEffect(() => {
    const element = pill.current
    if (!shown || !element) return undefined
    const still = matchMedia('(prefers-reduced-motion: reduce)').matches
    let current = true
    element.animate({ opacity: [0, 1] }, { duration: still ? 0 : IN_MS })
    const timer = setTimeout(() => {
      const out = element.animate({ opacity: 0 }, { duration: still ? 0 : OUT_MS, fill: 'forwards' })
      void out.finished.then(
        () => current && setShown(undefined),
        () => {},
      )
    }, STAY_MS)
    return () => {
      current = false
      clearTimeout(timer)
      for (const animation of element.getAnimations()) animation.cancel()
    }
  }, [shown])

  return (
    <div className={`${css.place} ${css[placement]}${dark ? ' dark' : ''}`} role="status">
      {shown && (
        <p ref={pill} className={css.toast}>
          <Icon icon={checkmarkCircle} className={css.icon} />
          {shown.message}
        </p>
      )}
    </div>
  )
}
