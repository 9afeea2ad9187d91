/*
 * Draws a switch on top of HapticPressable, wholly steered by its caller: it holds no state, and
 * `value` settles both the icon and what assistive technology reads.
 */
import { checkmark, remove } from 'ionicons/icons'
import { Icon } from '../Icon.tsx'
import css from './AppSwitch.module.css'
import { HapticPressable } from './HapticPressable.tsx'

type Props = {
  value: boolean
  /**
   * Receives the opposite of the `value` last rendered; if the caller doesn't pass that back, the
   * switch stays as it was.
   */
  onValueChange: (value: boolean) => void
  disabled?: boolean
  accessibilityLabel?: string
}

/** Shows `value` and only asks for the other one: the thumb moves when the caller agrees. */
export function AppSwitch({ value, onValueChange, disabled = false, accessibilityLabel }: Props) {
  return (
    <HapticPressable
      role="switch"
      aria-checked={value}
      aria-label={accessibilityLabel}
      disabled={disabled}
      className={css.switch}
      onPress={() => onValueChange(!value)}
    >
      <span className={css.track}>
        <span className={css.thumb}>
          <Icon icon={value ? checkmark : remove} size={16} />
        </span>
      </span>
    </HapticPressable>
  )
}
