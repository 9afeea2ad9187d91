/*
 * Draws a card with an icon, an optional heading and a text, without any state.
 */
import type { ReactNode } from 'react'
import { Icon, type IconDrawing } from '../../../ui/index.ts'
import { SurfaceCard } from '../../kit/index.ts'
import css from './NoteCard.module.css'

type Props = {
  icon: IconDrawing
  /**
   * The tone is used directly as a class name, so a new one needs a class of the same name in the
   * stylesheet.
   */
  tone?: 'primary' | 'success' | 'warning'
  accent?: boolean
  title?: string
  children: ReactNode
}

/** Says what one should know before going on. */
export const NoteCard = ({ icon, tone = 'primary', accent = false, title, children }: Props) => (
  <SurfaceCard accent={accent}>
    <div className={css.note}>
      <Icon icon={icon} size={22} className={css[tone]} />
      <div>
        {title && <h3>{title}</h3>}
        <p>{children}</p>
      </div>
    </div>
  </SurfaceCard>
)
