import type { Translate } from '../../i18n/index.ts'
import type { ModelStrategy } from '../data/index.ts'

/** How a room's Brain comes by its model, in a line. */
export function strategyLine(t: Translate, strategy: ModelStrategy): string {
  const mode = t(`aiPlatform.models.${strategy.mode}`)
  switch (strategy.mode) {
    case 'fixed':
    case 'custom':
      return `${mode} · ${strategy.modelId}`
    case 'routing':
      return `${mode} · ${strategy.routes.length}`
    default:
      return mode
  }
}
