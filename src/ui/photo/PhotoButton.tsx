/*
 * Wraps an Avatar in a button with a small badge, which shows a camera or, while busy, a spinner.
 */
import { cameraOutline } from 'ionicons/icons'
import type { ComponentProps } from 'react'
import { Avatar, HapticPressable, Icon, Spinner } from '../index.ts'
import css from './PhotoButton.module.css'

type Props = ComponentProps<typeof Avatar> & {
  /** What a press does. */
  name: string
  busy: boolean
  /**
   * Left out, it follows `busy`; a given value wins, so an explicit false keeps the button
   * pressable during work.
   */
  disabled?: boolean
  onPress: () => void
}

/** A picture that can be changed. */
export const PhotoButton = ({ name, busy, disabled = busy, onPress, ...avatar }: Props) => (
  <HapticPressable className={css.photo} aria-label={name} disabled={disabled} onPress={onPress}>
    <Avatar {...avatar} />
    <span className={css.camera}>
      {busy ? <Spinner size={14} /> : <Icon icon={cameraOutline} size={14} />}
    </span>
  </HapticPressable>
)
