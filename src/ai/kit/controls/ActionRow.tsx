import { chevronForward } from 'ionicons/icons'
import type { ReactNode } from 'react'
import { HapticPressable, Icon, type IconDrawing } from '../../../ui/index.ts'
import css from './ActionRow.module.css'

type Props = {
  icon: IconDrawing
  /** In place of the icon's box. */
  leading?: ReactNode
  title: string
  subtitle?: string | undefined
  badge?: string | undefined
  tone?: 'primary' | 'success' | 'warning'
  onPress?: (() => void) | undefined
  /** In place of the arrow. Buttons stand beside the row then, not in it. */
  trailing?: ReactNode
}

/** Opens something, or tells how it stands. Rows in one card share its border. */
export function ActionRow({ icon, leading, title, subtitle, badge, tone, onPress, trailing }: Props) {
  const words = (
    <>
      {leading ?? (
        <span className={css.tile}>
          <Icon icon={icon} />
        </span>
      )}
      <span className={css.words}>
        <span className={css.line}>
          <b className={css.name}>{title}</b>
          {badge && <i>{badge}</i>}
        </span>
        {subtitle && <small>{subtitle}</small>}
      </span>
    </>
  )
  return (
    <div className={css.row} data-tone={tone}>
      {onPress ? (
        <HapticPressable className={css.press} onPress={onPress}>
          {words}
          {trailing === undefined && <Icon icon={chevronForward} size={18} className={css.arrow} />}
        </HapticPressable>
      ) : (
        <div className={css.press}>{words}</div>
      )}
      {trailing !== undefined && trailing !== null && <div className={css.trailing}>{trailing}</div>}
    </div>
  )
}
