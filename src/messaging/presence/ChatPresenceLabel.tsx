import css from './ChatPresenceLabel.module.css'

/** One line under the title of a direct chat. */
export function ChatPresenceLabel({
  online,
  label,
  onlineColor,
  mutedColor,
}: {
  online: boolean
  label: string
  onlineColor: string
  mutedColor: string
}) {
  return (
    <span className={css.label} style={{ color: online ? onlineColor : mutedColor }} aria-label={label}>
      {label}
    </span>
  )
}
