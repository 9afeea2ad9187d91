/*
 * Gives the English labels for what a model can do.
 */
import type { AiTexts } from '../../../measure.ts'

/**
 * audio reads "Native audio", narrower than its key.
 */
export const modelCapabilities: AiTexts['aiPlatform']['modelCapabilities'] = {
  reasoning: 'Reasoning',
  vision: 'Vision',
  tools: 'Tools',
  code: 'Code',
  content: 'Content',
  analytics: 'Analytics',
  economy: 'Economy',
  video: 'Video',
  audio: 'Native audio',
}
