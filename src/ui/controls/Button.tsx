/*
 * Builds two buttons on HapticPressable, one with a text label and one with an icon alone. Both
 * pass unknown props through, so press handling, long press and haptics come from there.
 */
import { Icon, type IconDrawing } from '../Icon.tsx'
import { Spinner } from '../Spinner.tsx'
import css from './Button.module.css'
import { HapticPressable, type PressableProps } from './HapticPressable.tsx'

type Props = PressableProps & {
  look?: 'primary' | 'muted' | 'destroy' | 'plain'
  icon?: IconDrawing
  /** Keeps the button's size and shows a ring in place of the label. */
  busy?: boolean
}

export function Button({
  look = 'primary',
  icon,
  busy = false,
  disabled,
  className,
  children,
  ...rest
}: Props) {
  // The spread comes first so that the props after it win. A busy button is disabled as well, and
  // its label stays in the tree under another class while the ring is added beside it.
  return (
    <HapticPressable
      {...rest}
      disabled={disabled || busy}
      aria-busy={busy || undefined}
      className={[css.button, css[look], className].filter(Boolean).join(' ')}
    >
      <span className={busy ? css.hidden : css.label}>
        {icon && <Icon icon={icon} size={18} />}
        {children}
      </span>
      {busy && (
        <span className={css.ring}>
          <Spinner />
        </span>
      )}
    </HapticPressable>
  )
}

/**
 * `label` is required because an icon has no text that could name the button.
 */
type IconButtonProps = PressableProps & { icon: IconDrawing; label: string; iconSize?: number }

/** A round button that shows an icon alone. */
export function IconButton({ icon, label, iconSize = 20, className, ...rest }: IconButtonProps) {
  return (
    <HapticPressable
      {...rest}
      aria-label={label}
      className={className ? `${css.round} ${className}` : css.round}
    >
      <Icon icon={icon} size={iconSize} />
    </HapticPressable>
  )
}
