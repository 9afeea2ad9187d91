import { alertCircle } from 'ionicons/icons'
import type { ReactNode } from 'react'
import css from './ErrorLine.module.css'
import { Icon } from './Icon.tsx'

/** Says what went wrong, below what it went wrong with; a screen reader reads it out at once. */
export const ErrorLine = ({ id, children }: { id?: string; children: ReactNode }) => (
  <p id={id} className={css.error} role="alert">
    <Icon icon={alertCircle} size={15} />
    {children}
  </p>
)
