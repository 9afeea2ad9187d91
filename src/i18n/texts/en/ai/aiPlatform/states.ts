/*
 * Gives the English wording for loading, failed and unavailable states.
 */
import type { AiTexts } from '../../../measure.ts'

/**
 * The two failures each carry a hint; loading has none.
 */
export const states: AiTexts['aiPlatform']['states'] = {
  loading: 'Loading',
  error: 'Could not load data',
  errorHint: 'Check your connection and try again.',
  unavailable: 'This agent is unavailable',
  unavailableHint: 'It may be paused or removed from the marketplace.',
}
