/*
 * Draws one person as a pressable row: avatar, name, handle with an optional note, and whatever
 * the caller puts at the end. The press props go through to HapticPressable, so callers set
 * onPress, disabled or ARIA attributes here, but className is set last and the row keeps its own.
 */
import type { ReactNode } from 'react'
import type { Profile } from '../../messaging/index.ts'
import { Avatar, discColor, HapticPressable, type PressableProps } from '../../ui/index.ts'
import css from './PersonButton.module.css'

type Props = PressableProps & {
  person: Profile
  avatarSize: number
  /** Follows the handle. */
  note?: ReactNode
  end?: ReactNode
}

/** A row with somebody in it. */
export function PersonButton({ person, avatarSize, note, end, ...press }: Props) {
  const { id, handle, displayName, avatarUrl, isOnline } = person
  // An empty displayName falls back to the handle too, which ?? would let through.
  const name = displayName || handle
  return (
    <HapticPressable {...press} className={css.row}>
      <Avatar
        size={avatarSize}
        label={name}
        uri={avatarUrl}
        online={!!isOnline}
        backgroundColor={discColor(id)}
        ringColor="var(--background)"
      />
      <span className={css.text}>
        <b className={css.name}>{name}</b>
        <span className={css.note}>
          @{handle}
          {note}
        </span>
      </span>
      {end}
    </HapticPressable>
  )
}
