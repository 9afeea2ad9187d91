import { sparkles } from 'ionicons/icons'
import { Icon } from '../../../../ui/index.ts'
import css from './ThinkingSparkle.module.css'

/** Breathes for as long as somebody is at work. */
export const ThinkingSparkle = ({ color = 'var(--primary)' }: { color?: string }) => (
  <span className={css.sparkle} style={{ color }}>
    <Icon icon={sparkles} size={25} />
  </span>
)
