/*
 * Draws a group of options as radio rows of which the parent holds the chosen one; arrow keys are
 * handled for the group as a whole.
 */
import { checkmarkCircle, ellipseOutline } from 'ionicons/icons'
import { HapticPressable, Icon, moveWithArrows } from '../../../ui/index.ts'
import css from './RadioRows.module.css'

type Props<Id extends string> = {
  label: string
  options: readonly { id: Id; title: string; hint: string; badge?: string }[]
  /**
   * Wider than `Id` on purpose of use: a value that matches no option is allowed and simply leaves
   * every row unchecked.
   */
  value: string
  onChange: (id: Id) => void
}

/**
 * `Id` is inferred from the options, so `onChange` receives one of their ids and not just any
 * string.
 */
export const RadioRows = <Id extends string>({ label, options, value, onChange }: Props<Id>) => (
  <div role="radiogroup" aria-label={label} className={css.rows} onKeyDown={moveWithArrows}>
    {options.map(({ id, title, hint, badge }) => (
      <HapticPressable
        key={id}
        role="radio"
        aria-checked={id === value}
        className={css.row}
        onPress={() => onChange(id)}
      >
        <Icon icon={id === value ? checkmarkCircle : ellipseOutline} size={22} className={css.mark} />
        <span>
          <b>
            {title}
            {badge && <i>{badge}</i>}
          </b>
          <small>{hint}</small>
        </span>
      </HapticPressable>
    ))}
  </div>
)
