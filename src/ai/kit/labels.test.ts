import { beforeAll, expect, test } from 'vitest'
import { i18n, loadAiTexts } from '../../i18n/index.ts'
import {
  connectionIcon,
  localizedAgentName,
  localizedAgentRole,
  localizedModelDescription,
} from './labels.ts'

beforeAll(async () => {
  await i18n.changeLanguage('en')
  await loadAiTexts()
})

test('the catalogue speaks the language, and what it does not know keeps its own words', () => {
  const { t } = i18n
  expect(localizedAgentName(t, 'analytics-agent', 'Аналитик')).toBe('Analytics Agent')
  expect(localizedAgentName(t, 'ruvo-core-001', 'Growth-стратег')).toBe('Growth-стратег')
  expect(localizedAgentRole(t, 'ruvo-brain', 'Assistant')).toBe('Talvek Brain · room intelligence')
  expect(localizedModelDescription(t, 'kling3.0_pro', '')).not.toBe('')
  expect(connectionIcon('constructor')).toBe(connectionIcon('unheard-of'))
})
