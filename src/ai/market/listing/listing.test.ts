import { expect, test } from 'vitest'
import type { Translate } from '../../../i18n/index.ts'
import { type AgentListing, LLM_MODELS, OFFICIAL_LISTINGS } from '../../data/index.ts'
import { priceText } from '../price.ts'
import { modelsOf } from './models.ts'

/**
 * Fields that a case doesn't name come from the official listing. The last price row therefore
 * relies on that one having no amount.
 */
const listing = (more: Partial<AgentListing>): AgentListing => ({ ...OFFICIAL_LISTINGS[0], ...more })
/**
 * Returns the last part of a key: aiPlatform.marketplace.month becomes "month".
 */
const t = ((key: string) => key.split('.').at(-1)) as Translate

test.each([
  [{ priceType: 'free' }, 'free'],
  [{ priceType: 'subscription', priceAmount: 4.5, currency: 'USD' }, '4.50 USD/month'],
  [{ priceType: 'one_time', priceAmount: 10 }, '10.00 EUR'],
  [{ priceType: 'usage', priceAmount: 0.5, currency: 'EUR' }, '0.50 EUR'],
  [{ priceType: 'usage' }, undefined],
] as const)('%j costs %s', (price, text) => expect(priceText(t, listing(price))).toBe(text))

test('a model that nobody can call is named only where there is no other', () => {
  // The last id shows the fallback for a model without a catalog entry: the part before the first
  // hyphen, "mistral", is the provider and the id itself the name.
  const agent = listing({ agentTemplateId: 'own', supportedModelIds: ['gpt-5.4', 'gpt-5.5', 'mistral-9'] })
  const namesIn = (available: readonly string[]) => {
    const models = LLM_MODELS.map((model) => ({ ...model, available: available.includes(model.id) }))
    const found = modelsOf(agent, { models })
    return [found.areReady, ...found.models.map(({ providerId, name }) => `${providerId}: ${name}`)]
  }
  // One available model hides the other two; with none available all three are named, in the order
  // of supportedModelIds.
  expect(namesIn(['gpt-5.5'])).toEqual([true, 'openai: GPT-5.5'])
  expect(namesIn([])).toEqual([false, 'openai: GPT-5.4', 'openai: GPT-5.5', 'mistral: mistral-9'])
})

test('an agent that makes films names every generator', () => {
  // wan3 is supported and also a generator, yet appears once because modelsOf removes duplicates.
  // With an empty catalog nothing is ready, so the whole list is named, with runway as the
  // provider.
  const agent = listing({ agentTemplateId: 'video-agent', supportedModelIds: ['wan3'] })
  expect(modelsOf(agent, { models: [] }).models.map(({ id, providerId }) => `${providerId}: ${id}`)).toEqual([
    'runway: wan3',
    'runway: gemini_omni_flash',
    'runway: kling3.0_pro',
    'runway: MiniMax-H3',
  ])
})
