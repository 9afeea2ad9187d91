import type { ReactNode } from 'react'
import css from './Arrangement.module.css'

/** Cards and buttons below one another. */
export const Stack = ({ children }: { children: ReactNode }) => <div className={css.stack}>{children}</div>

/** Chips beside one another, in as many lines as they need. */
export const Chips = ({ children }: { children: ReactNode }) => <div className={css.chips}>{children}</div>
