import { agentDisplayAvatar } from '../agentAvatar.ts'
import css from './AgentFace.module.css'

type Props = { id: string; avatar: string; size: number }

const isAddress = (avatar: string) => /^(https:|blob:|data:image\/)/.test(avatar)

/** What an agent has for a face: an emoji, or a picture of its own. */
export function AgentFace({ id, avatar, size }: Props) {
  const face = agentDisplayAvatar(id, avatar || undefined)
  return (
    <span
      className={css.face}
      style={{ width: size, height: size, fontSize: Math.round(size * 0.515) }}
      aria-hidden
    >
      {isAddress(face) ? <img src={face} alt="" draggable={false} /> : face}
    </span>
  )
}
