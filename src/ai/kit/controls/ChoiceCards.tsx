/*
 * Draws options as cards in one radio group and reports the id of the card pressed. It keeps no
 * state, so the mark moves once the caller passes the new `value` back. Arrow keys are handled for
 * the group as a whole.
 */
import { checkmarkCircle, ellipseOutline } from 'ionicons/icons'
import { HapticPressable, Icon, type IconDrawing, moveWithArrows } from '../../../ui/index.ts'
import css from './ChoiceCards.module.css'

type Props<Id extends string> = {
  label: string
  /**
   * Ids have to be unique: they serve as React keys and decide which card is checked.
   */
  options: readonly { id: Id; title: string; hint?: string; icon?: IconDrawing; badge?: string }[]
  /**
   * May match none of the options, and then no card is checked.
   */
  value: string
  /** Also for the one that is chosen already. */
  onChange: (id: Id) => void
}

/** One of a few, each with a word on what it means. */
export const ChoiceCards = <Id extends string>({ label, options, value, onChange }: Props<Id>) => (
  <div role="radiogroup" aria-label={label} className={css.cards} onKeyDown={moveWithArrows}>
    {options.map(({ id, title, hint, icon, badge }) => (
      <HapticPressable
        key={id}
        role="radio"
        aria-checked={id === value}
        className={css.card}
        onPress={() => onChange(id)}
      >
        {icon && (
          <span className={css.tile}>
            <Icon icon={icon} />
          </span>
        )}
        <span className={css.words}>
          <b>
            {title}
            {badge && <i>{badge}</i>}
          </b>
          {hint && <small>{hint}</small>}
        </span>
        <Icon icon={id === value ? checkmarkCircle : ellipseOutline} size={22} className={css.mark} />
      </HapticPressable>
    ))}
  </div>
)
