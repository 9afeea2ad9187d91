/*
 * Draws the shared `Button` in one of two looks, chosen by `secondary`. The other props are spread
 * first, so the look and class set here win.
 */
import type { ComponentProps } from 'react'
import { Button } from '../../ui/index.ts'
import css from './CloudButton.module.css'

type Props = Pick<ComponentProps<typeof Button>, 'busy' | 'disabled' | 'icon' | 'aria-pressed'> & {
  title: string
  onPress: () => void
  secondary?: boolean
}

export const CloudButton = ({ title, secondary = false, ...button }: Props) => (
  <Button
    {...button}
    look={secondary ? 'muted' : 'primary'}
    className={secondary ? css.secondary : css.button}
  >
    {title}
  </Button>
)
