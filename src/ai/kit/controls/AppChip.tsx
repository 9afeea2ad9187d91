/*
 * Draws a short label that is a button when it has something to do and a plain span otherwise,
 * with the same contents and look.
 */
import { HapticPressable, Icon, type IconDrawing } from '../../../ui/index.ts'
import css from './AppChip.module.css'

type Props = {
  label: string
  active?: boolean
  /** Without it the chip is a mere tag. */
  onPress?: (() => void) | undefined
  icon?: IconDrawing
}

export function AppChip({ label, active = false, onPress, icon }: Props) {
  const look = active ? css.active : css.chip
  const inside = (
    <>
      {icon && <Icon icon={icon} size={14} />}
      <span className={css.label}>{label}</span>
    </>
  )
  // A tag can be active in look, but has no pressed state to announce.
  if (!onPress) return <span className={look}>{inside}</span>
  return (
    <HapticPressable aria-pressed={active} className={look} onPress={onPress}>
      {inside}
    </HapticPressable>
  )
}
