import { useEffect, useRef } from 'react'
import { startTooltips } from './tooltips.ts'
import css from './Tooltips.module.css'

/** The one place where tooltips appear; a screen reader reads the buttons' own names. */
export function Tooltips() {
  const tip = useRef<HTMLDivElement>(null)
  useEffect(() => startTooltips(tip.current!), [])
  return <div ref={tip} popover="manual" aria-hidden className={css.tip} />
}
