/*
 * Puts content in a card; `style` is set inline and so overrides the class, as `RowsCard` does
 * with the padding.
 */
import type { CSSProperties, ReactNode } from 'react'
import css from './SurfaceCard.module.css'

type Props = { children: ReactNode; accent?: boolean; style?: CSSProperties }

export const SurfaceCard = ({ children, accent = false, style }: Props) => (
  <div className={accent ? css.accent : css.card} style={style}>
    {children}
  </div>
)
