/*
 * Sets an h2 over a part of a screen, with an optional `action` after it.
 */
import type { ReactNode } from 'react'
import css from './SectionTitle.module.css'

export const SectionTitle = ({ children, action }: { children: string; action?: ReactNode }) => (
  <div className={css.section}>
    <h2>{children}</h2>
    {action}
  </div>
)
