import { Icon, type IconDrawing } from '../ui/index.ts'
import css from './MediaLoadingSkeleton.module.css'

/** Stands in the place of a picture or a film that is on its way, and fills it. Presses reach what lies beneath. */
export const MediaLoadingSkeleton = ({
  icon,
  label,
  tone = 'light',
  still = false,
}: {
  icon?: IconDrawing
  label?: string
  tone?: 'light' | 'dark'
  /** Nothing is coming. */
  still?: boolean
}) => (
  <span
    className={[css.skeleton, css[tone], still && css.still].filter(Boolean).join(' ')}
    role={still ? undefined : 'progressbar'}
    aria-label={label}
  >
    {icon && (
      <i>
        <Icon icon={icon} />
      </i>
    )}
    {label ? <b>{label}</b> : <span className={css.lines} />}
  </span>
)
