/*
 * A button with three looks, of which exactly one applies.
 */
import { Button, type IconDrawing } from '../../../ui/index.ts'
import css from './PrimaryButton.module.css'

type Props = {
  label: string
  icon?: IconDrawing
  onPress: () => void
  disabled?: boolean
  busy?: boolean
  secondary?: boolean
  /** Wins over `secondary`. */
  danger?: boolean
}

/**
 * What isn't named here, such as `busy` or `disabled`, goes on to `Button` as it came; the class
 * is worked out from the two flags.
 */
export const PrimaryButton = ({ label, secondary = false, danger = false, ...button }: Props) => (
  <Button {...button} className={danger ? css.danger : secondary ? css.secondary : css.main}>
    <span className={css.label}>{label}</span>
  </Button>
)
