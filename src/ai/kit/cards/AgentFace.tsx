import { agentDisplayAvatar } from '../agentAvatar.ts'
import css from './AgentFace.module.css'

type Props = { id: string; avatar: string; size: number }

/** An emoji. No picture is fetched for it: its address would tell an agent's author who looks at the agent. */
export function AgentFace({ id, avatar, size }: Props) {
  const emoji = avatar.includes('/') ? '' : avatar
  return (
    <span
      className={css.face}
      style={{ width: size, height: size, fontSize: Math.round(size * 0.515) }}
      aria-hidden
    >
      {agentDisplayAvatar(id, emoji || undefined)}
    </span>
  )
}
