import type { RoomMemory } from '../../data/index.ts'

const NO_CONTENT = ['kind', 'version', 'source']
const MOST_TEXTS = 5

const isText = (value: unknown): value is string => typeof value === 'string' && !!value
const withSpaces = (code: string) => code.replaceAll('_', ' ')

/** What somebody reads of an entry, whose form its source decides. */
export function memoryText({
  safeMemory,
  sourceType,
}: Pick<RoomMemory, 'safeMemory' | 'sourceType'>): string {
  const { rule, goal, summary, kind } = safeMemory
  if (isText(rule)) return rule
  if (isText(goal)) return goal
  const held = summary && typeof summary === 'object' && !Array.isArray(summary) ? summary : safeMemory
  const texts = Object.entries(held)
    .filter(([name]) => !NO_CONTENT.includes(name))
    .flatMap(([, value]) => (Array.isArray(value) ? value : [value]))
    .filter(isText)
  return texts.slice(0, MOST_TEXTS).join(' · ') || withSpaces(isText(kind) ? kind : sourceType)
}

/** Earlier versions called the Brain otherwise. */
export const objectiveText = (text: string) =>
  text.replace(/CEO AI Agent/gi, 'Talvek Brain').replace(/\bCEO\b/g, 'Talvek Brain')
