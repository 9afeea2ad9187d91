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

/** An emoji, or the address of a picture. */
export function agentDisplayAvatar(id: string, avatar = '✨'): string {
  const template = OFFICIAL_AGENT_TEMPLATES.find((one) => one.id === id)
  const known = template?.avatar ?? ''
  return GENERIC.has(known) ? avatar : known
}
