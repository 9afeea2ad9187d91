import { arrowRedo } from 'ionicons/icons'

import { Icon } from '../../ui/index.ts'
import css from './ForwardedHeader.module.css'

/**
 * - `inside` a bubble, which grows with it;
 * - `over` whatever lies below;
 * - `above` or `aboveOwn`: over the edge of something narrow, which stays where it is.
 */
type Place = 'inside' | 'over' | 'above' | 'aboveOwn'

export const ForwardedHeader = ({ name, place }: { name: string; place: Place }) => (
  <span className={css[place]}>
    <Icon icon={arrowRedo} size={13} />
    <span>Переслано от {name}</span>
  </span>
)
