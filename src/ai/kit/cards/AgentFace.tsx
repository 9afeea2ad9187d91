/*
 * Shows an agent's emoji in a square, its font scaled to the side: 52 gives 27 pixels. Screen
 * readers skip it, so the name has to stand nearby.
 */
import { agentDisplayAvatar } from '../agentAvatar.ts'
import css from './AgentFace.module.css'

type Props = { id: string; avatar: string; size: number }

export function AgentFace({ id, avatar, size }: Props) {
  return (
    <span
      className={css.face}
      style={{ width: size, height: size, fontSize: Math.round(size * 0.515) }}
      aria-hidden
    >
      {agentDisplayAvatar(id, avatar)}
    </span>
  )
}
