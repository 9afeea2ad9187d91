import { arrowRedo } from 'ionicons/icons'

import { Icon } from '../../ui/index.ts'
import css from './ForwardedHeader.module.css'

/** `overlay`: on whatever lies below. */
export const ForwardedHeader = ({ name, overlay = false }: { name: string; overlay?: boolean }) => (
  <span className={overlay ? css.overlay : css.forwarded}>
    <Icon icon={arrowRedo} size={13} />
    <span>Переслано от {name}</span>
  </span>
)
