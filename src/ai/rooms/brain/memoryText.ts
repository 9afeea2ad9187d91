/*
 * Picks the words shown for an entry: its rule, else its goal, else the first few texts of its
 * content, else its kind or source type. It also puts the Brain's present name into older texts.
 */
import type { RoomMemory } from '../../data/index.ts'
import { memoryContent } from '../../data/roomBrain/memory.ts'

const MOST_TEXTS = 5

const isText = (value: unknown): value is string => typeof value === 'string' && !!value
const withSpaces = (code: string) => code.replaceAll('_', ' ')

/** What somebody reads of an entry. */
export function memoryText({
  safeMemory,
  sourceType,
}: Pick<RoomMemory, 'safeMemory' | 'sourceType'>): string {
  const { rule, goal, kind } = safeMemory
  if (isText(rule)) return rule
  if (isText(goal)) return goal
  const texts = memoryContent(safeMemory).flat().filter(isText)
  // An empty join is falsy, so an entry without texts falls through: 'user_rule' is read as "user
  // rule".
  return texts.slice(0, MOST_TEXTS).join(' · ') || withSpaces(isText(kind) ? kind : sourceType)
}

/** Earlier versions called the Brain otherwise. */
export const objectiveText = (text: string) =>
  text.replace(/CEO AI Agent/gi, 'Talvek Brain').replace(/\bCEO\b/g, 'Talvek Brain')
