/*
 * Checks that labels, icons and faces fit the catalogue's agents and models, and that unknown ids
 * fall back sensibly. The labels are tested in English, which is set up once before the tests.
 */
import { beforeAll, expect, test } from 'vitest'
import { i18n, loadAiTexts } from '../../i18n/index.ts'
import { OFFICIAL_AGENT_TEMPLATES } from '../data/catalogue/agents.ts'
import { agentDisplayAvatar } from './agentAvatar.ts'
import { connectionIcon } from './connectionIcons.ts'
import {
  localizedAgentDescription,
  localizedAgentName,
  localizedAgentRole,
  localizedModelDescription,
} from './labels.ts'

// labels.ts looks at `i18n.language` itself: in Russian it would pass over the English table, and
// the name expected for 'ruvo-core-001' would not come.
beforeAll(async () => {
  await i18n.changeLanguage('en')
  await loadAiTexts()
})

test('the catalogue speaks the language, and what it does not know keeps its own words', () => {
  const { t } = i18n
  expect(localizedAgentName(t, 'analytics-agent', 'Аналитик')).toBe('Analytics Agent')
  expect(localizedAgentName(t, 'ruvo-core-001', 'Менеджер по маркетингу')).toBe('Marketing Manager')
  expect(localizedAgentName(t, 'own', 'Мастер по тканям')).toBe('Мастер по тканям')
  // Description and role are joined so that one pattern looks through both; the id is the message
  // that tells which agent failed. 'ё' stands by itself because it lies outside the range а-я.
  for (const { id, description, role } of OFFICIAL_AGENT_TEMPLATES)
    expect(localizedAgentDescription(t, id, description) + localizedAgentRole(t, id, role), id).not.toMatch(
      /[а-яё]/i,
    )
  expect(localizedAgentRole(t, 'ruvo-brain', 'Assistant')).toBe('Talvek Brain · room intelligence')
  // This id has a dot in it, the same sign that joins the parts of a text's key.
  expect(localizedModelDescription(t, 'kling3.0_pro', '')).not.toBe('')
  // 'constructor' is a name that plain objects inherit, so a careless lookup would find something
  // there.
  expect(connectionIcon('constructor')).toBe(connectionIcon('unheard-of'))
})

test('an agent shows its own face; only shops have one for all', () => {
  const oneOf = (category: string) => OFFICIAL_AGENT_TEMPLATES.find((one) => one.category === category)!.id
  for (const category of ['marketing', 'hr', 'leadership', 'legal', 'content'])
    expect(agentDisplayAvatar(oneOf(category), '🚀')).toBe('🚀')
  expect(agentDisplayAvatar(oneOf('ecommerce'), '🚀')).toBe('🛍️')
  expect(agentDisplayAvatar('own', '💻')).toBe('💻')
  expect(agentDisplayAvatar('own', 'https://pictures.example/face.png')).toBe('✨')
})
