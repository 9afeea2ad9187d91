/*
 * Draws one settings row with a tinted icon, a title and an optional subtitle. The same content
 * goes into a plain block or a pressable one, depending on whether onPress was given.
 */
import { chevronForward } from 'ionicons/icons'

import { HapticPressable, Icon, type IconDrawing } from '../../../ui/index.ts'
import css from './Card.module.css'

type Props = {
  icon: IconDrawing
  title: string
  subtitle?: string | undefined
  /** Amber asks for care. */
  accent?: 'green' | 'amber'
  /** Only rows that lead somewhere have it: they carry an arrow. */
  onPress?: () => void
}

export function SettingsRow({ icon, title, subtitle, accent = 'green', onPress }: Props) {
  const content = (
    <>
      <span className={accent === 'amber' ? css.amberTile : css.tile}>
        <Icon icon={icon} />
      </span>
      <span className={css.text}>
        <span className={css.title}>{title}</span>
        {subtitle && <span className={css.subtitle}>{subtitle}</span>}
      </span>
    </>
  )
  // Without a handler the row is no control at all, so it gets neither a press target nor an
  // arrow.
  if (!onPress) return <div className={css.row}>{content}</div>
  return (
    <HapticPressable className={css.link} onPress={onPress}>
      {content}
      <Icon icon={chevronForward} size={16} className={css.arrow} />
    </HapticPressable>
  )
}
