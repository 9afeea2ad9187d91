/*
 * Draws buttons of which the one whose id equals `value` counts as pressed; a `value` that no
 * option has leaves all of them unpressed. The choice stays with the caller: a press only hands
 * over the id.
 */
import { HapticPressable, moveWithArrows } from '../../../ui/index.ts'
import css from './SegmentedControl.module.css'

type Props<Id extends string> = {
  options: readonly { id: Id; label: string }[]
  value: string
  /** Also for the one that is chosen already. */
  onChange: (id: Id) => void
}

export const SegmentedControl = <Id extends string>({ options, value, onChange }: Props<Id>) => (
  <div role="group" className={css.track} onKeyDown={moveWithArrows}>
    {options.map(({ id, label }) => (
      <HapticPressable
        key={id}
        aria-pressed={id === value}
        className={css.segment}
        onPress={() => onChange(id)}
      >
        {label}
      </HapticPressable>
    ))}
  </div>
)
