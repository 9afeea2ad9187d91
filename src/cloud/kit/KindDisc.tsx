/*
 * Draws a round sign for a bot, channel or service: the colour follows from the id, the icon from
 * the kind.
 */
import { codeSlashOutline, megaphoneOutline, shieldCheckmarkOutline } from 'ionicons/icons'
import type { CloudInboxChat } from '../../../supabase/functions/_cloud/contract.ts'
import { discColor, Icon, type IconDrawing } from '../../ui/index.ts'
import css from './KindDisc.module.css'

export type CloudKind = CloudInboxChat['kind']

/**
 * Typed by `CloudKind`, so a new kind won't compile until it has an icon.
 */
const icons: Record<CloudKind, IconDrawing> = {
  bot: codeSlashOutline,
  channel: megaphoneOutline,
  service: shieldCheckmarkOutline,
}

/**
 * The icon scales with the disc: 46 gives 21 pixels, 72 gives 33.
 */
type Props = { id: string; kind: CloudKind; size?: number }

/** Where people have their initials, bots and channels have their kind. */
export const KindDisc = ({ id, kind, size = 46 }: Props) => (
  <span className={css.disc} style={{ width: size, height: size, background: discColor(id) }}>
    <Icon icon={icons[kind]} size={Math.round(size * 0.46)} />
  </span>
)
