/*
 * Gives the English title and subtitle of the automation screen.
 */
import type { AiTexts } from '../../../measure.ts'

export const automation: AiTexts['aiPlatform']['automation'] = {
  title: 'Automation',
  subtitle: 'Shared room workflow',
}
