import { volumeHigh, volumeMute } from 'ionicons/icons'

import { Icon } from '../../ui/index.ts'
import css from './SoundMark.module.css'

/** Whether there is something to hear, and how long it is. */
export const SoundMark = ({
  audible,
  time,
  className,
}: {
  audible: boolean
  time: string | undefined
  className: string | undefined
}) => (
  <span className={`${css.mark} ${className}`}>
    <Icon icon={audible ? volumeHigh : volumeMute} size={13} />
    {time}
  </span>
)
