/*
 * Gives a model strategy its translated name, looked up by its mode.
 */
import type { Translate } from '../../i18n/index.ts'
import type { ModelStrategy } from '../data/index.ts'

export const strategyLabel = (t: Translate, { mode }: ModelStrategy) => t(`aiPlatform.models.${mode}`)
