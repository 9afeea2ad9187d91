/*
 * Wraps its children in a block with the card's styling.
 */
import type { ReactNode } from 'react'
import css from './CloudCard.module.css'

export const CloudCard = ({ children }: { children: ReactNode }) => <div className={css.card}>{children}</div>
