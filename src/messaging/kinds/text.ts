/*
 * Gives a text message as its line exactly the stored words.
 */
import type { MessageRules } from './rules.ts'

export const text: MessageRules = { line: (text) => text }
