/*
 * Turns a model reference into the short text shown for it. Tools and one video id get fixed
 * names, and other ids are rewritten from their spelling, so an unlisted model still gets a
 * readable label.
 */
import type { AgentModelRef } from '../../messaging/index.ts'

const TOOLS: Record<string, string> = {
  browser: 'Talvek Browser',
  database: 'Talvek DB',
  runtime: 'Talvek Runtime',
  ssh: 'Talvek SSH',
  system: 'Talvek System',
  'video-planner': 'Talvek Planner',
  workflow: 'Talvek Workflow',
  mail: 'Talvek Mail',
  stripe: 'Talvek Stripe',
}

/**
 * The first match wins, so the bare Claude pattern must stay below the three longer ones.
 * `claude-sonnet-4-latest` ends as `Claude Sonnet 4`.
 */
const FAMILIES: [start: RegExp, name: string][] = [
  [/^claude[-_]?sonnet/i, 'Claude Sonnet '],
  [/^claude[-_]?opus/i, 'Claude Opus '],
  [/^claude[-_]?haiku/i, 'Claude Haiku '],
  [/^claude[-_]?/i, 'Claude '],
  [/^gemini[-_]?/i, 'Gemini '],
  [/^deepseek[-_]?/i, 'DeepSeek '],
  [/^minimax[-_]?/i, 'MiniMax '],
  [/^gpt[-_]?/i, 'GPT '],
  [/^image[-_]?/i, 'Image '],
]

const oneSpaced = (text: string) => text.replaceAll(/\s+/g, ' ').trim()

/** What stands under an agent's name: which model spoke. */
export function agentModelLabel({ kind, id }: AgentModelRef, workflow = 'Talvek Workflow'): string {
  if (kind === 'tool') return id === 'workflow' ? workflow : (TOOLS[id] ?? 'Talvek Tool')
  if (kind === 'video' && id === 'multi_shot_video') return 'Runway Multi-Shot'
  const trimmed = id.trim()
  const [start, name] = FAMILIES.find(([start]) => start.test(trimmed)) ?? [/^/, '']
  const readable = oneSpaced(trimmed.replace(start, name).replaceAll(/[_-]/g, ' ')).replaceAll(
    /\b(latest|preview)\b/gi,
    '',
  )
  // Dropping `latest` can leave nothing; then the trimmed id itself is shown.
  const label = oneSpaced(readable) || trimmed
  return kind === 'llm' ? `LLM · ${label}` : label
}
