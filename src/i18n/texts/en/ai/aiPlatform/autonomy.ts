/*
 * Gives the English wording of three control levels, from advice to independent work.
 */
import type { AiTexts } from '../../../measure.ts'

/**
 * Each level pairs its label with a Hint key.
 */
export const autonomy: AiTexts['aiPlatform']['autonomy'] = {
  advice: 'Advise only',
  adviceHint: 'AI analyzes and suggests actions but changes nothing.',
  approval: 'Work and ask',
  approvalHint: 'AI performs safe actions and asks before important changes.',
  autonomous: 'Work independently',
  autonomousHint: 'AI performs allowed actions without confirmation.',
}
