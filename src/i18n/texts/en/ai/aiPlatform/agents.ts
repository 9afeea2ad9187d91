/*
 * Gives the English wording of the agents screen.
 */
import type { AiTexts } from '../../../measure.ts'

/**
 * untitled stands in for a missing name; official heads the ready-made agents.
 */
export const agents: AiTexts['aiPlatform']['agents'] = {
  title: 'AI agents',
  subtitle: 'Official and custom specialists',
  simple: 'NO CODE REQUIRED',
  hero: 'Build your own specialist',
  heroHint: 'Choose a role, model, tools and safe permissions.',
  create: 'Create AI agent',
  my: 'My agents and drafts',
  official: 'Official Talvek agents',
  untitled: 'Untitled agent',
}
