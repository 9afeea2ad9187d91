import { OFFICIAL_AGENT_TEMPLATES } from '../data/catalogue/agents.ts'

/** These stand for a whole category: what the caller knows of the agent itself says more. */
const GENERIC = new Set([
  '',
  '✨',
  '✍️',
  '📣',
  '🤝',
  '🧩',
  '💻',
  '📊',
  '🔎',
  '⚙️',
  '🎧',
  '💶',
  '⚖️',
  '🧑‍💼',
  '🛒',
  '🧭',
])

/** An emoji. No picture is fetched for it: its address would tell an agent's author who looks at the agent. */
export function agentDisplayAvatar(id: string, avatar: string): string {
  const template = OFFICIAL_AGENT_TEMPLATES.find((one) => one.id === id)
  const known = template?.avatar ?? ''
  if (!GENERIC.has(known)) return known
  return avatar && !avatar.includes('/') ? avatar : '✨'
}
