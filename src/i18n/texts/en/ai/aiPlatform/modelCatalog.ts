/*
 * Gives the English description of each model, keyed by the model's identifier.
 */
import type { AiTexts } from '../../../measure.ts'

/**
 * Identifiers keep their exact spelling and case. Two of them hold a dot, so a path to their text
 * cannot be cut at every dot: gen4.5 would fall apart into gen4 and 5.
 */
export const modelCatalog: AiTexts['aiPlatform']['modelCatalog'] = {
  'gpt-latest': { description: 'Reasoning, tools and multimodal work' },
  'claude-latest': { description: 'Long context and content' },
  'gemini-latest': { description: 'Analysis and multimodal data' },
  gemini_omni_flash: { description: 'Runway-hosted video generation with native synchronized audio' },
  'kling3.0_pro': {
    description: 'High-quality Runway video generation with optional native audio and speech',
  },
  'MiniMax-H3': { description: 'MiniMax text-to-video and image-to-video generation' },
  'gen4.5': { description: 'Runway text and image to video generation' },
  gen4_turbo: { description: 'Fast Runway video generation with a generated soundtrack' },
  'deepseek-latest': { description: 'Efficient reasoning and code' },
  'mistral-large': { description: 'Fast multilingual tasks' },
}
