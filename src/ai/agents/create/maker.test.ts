/*
 * Tests how prices are read, how a custom strategy follows the connections, and how the maker
 * guards saving, checking and publishing. The maker runs against a small fake platform whose check
 * passes and whose publication refuses an unchecked draft. No screen is rendered: the tests call
 * the maker and look at its store.
 */
import { expect, test } from 'vitest'
import type { AgentDraft, ModelStrategy, ProviderConnection } from '../../data/index.ts'
import { amountFrom, followConnections } from './draft.ts'
import { createAgentMaker, isStepDone } from './maker.ts'

test.each([
  ['12,5', 12.5],
  ['0,50', 0.5],
  ['12,', 12],
  ['1 200', 1200],
  ['0', undefined],
  ['-5', undefined],
  ['1e999', undefined],
  ['дорого', undefined],
  ['', undefined],
])('"%s" is the price %s', (text, amount) => expect(amountFrom(text)).toBe(amount))

/**
 * The cast leaves out the other fields, as followConnections reads just these two.
 */
const home = { id: 'home', modelId: 'small' } as ProviderConnection
const custom = (providerConnectionId: string, modelId: string): ModelStrategy => ({
  mode: 'custom',
  providerConnectionId,
  modelId,
})
test.each([
  ['the first one is taken', custom('', ''), [home], custom('home', 'small')],
  ['it is followed to another model', custom('home', 'old'), [home], custom('home', 'small')],
  ['one that is gone gives way', custom('gone', 'old'), [home], custom('home', 'small')],
  ['without any there is none', custom('gone', 'old'), [], custom('', '')],
])('of one’s own endpoints %s', (_, strategy, connections, expected) => {
  expect(followConnections(strategy, connections)).toEqual(expected)
})

/**
 * A fresh maker and list of saved drafts per test. state is the getter itself, so calling it gives
 * the state of that moment and not a snapshot.
 */
function openMaker() {
  const checks = {
    identity: true,
    instructions: true,
    model: true,
    provider: true,
    tools: true,
    permissions: true,
  }
  const saved: AgentDraft[] = []
  const maker = createAgentMaker({
    platform: {
      listProviderConnections: async () => [],
      saveAgentDraft: async (draft) => void saved.push(draft),
      validateAgentDraft: async () => ({ valid: true, checks }),
      // Throws the very message the maker turns into false; with another one publish() would
      // reject.
      publishAgentDraft: async ({ testPassed }) => {
        if (!testPassed) throw new Error('AGENT_CONFIGURATION_INVALID')
      },
    },
  })
  return { maker, saved, state: maker.store.getState }
}

// Step 6 is done only when testPassed is true, hence false before the check and true after. The
// price change goes through edited, which resets testPassed, so publishing gives false until a
// second check.
test('an agent is published as it was checked, not as it was changed since', async () => {
  const { maker, state } = openMaker()
  maker.goTo(6)
  expect(isStepDone(state())).toBe(false)
  await maker.check()
  expect(isStepDone(state())).toBe(true)
  maker.edit({ priceType: 'subscription' })
  expect(await maker.publish()).toBe(false)
  await maker.check()
  expect(await maker.publish()).toBe(true)
})

// check() takes the draft before its first await, so the edit falls in between. The name was ''
// already, but edit makes a new object, and that alone is enough for the answer to be dropped.
test('a check says nothing about a draft that was changed while it ran', async () => {
  const { maker, state } = openMaker()
  const checking = maker.check()
  maker.edit({ name: '' })
  await checking
  expect(state()).toMatchObject({ checked: null, draft: { testPassed: false } })
})

// The first next() marks the store busy before it awaits, so the second returns at once. Step 2,
// not 3, and a single saved draft show it.
test('two presses make one step, and the draft is kept with it', async () => {
  const { maker, saved, state } = openMaker()
  maker.edit({ name: 'Мастер' })
  await Promise.all([maker.next(), maker.next()])
  expect(state().step).toBe(2)
  expect(saved).toEqual([expect.objectContaining({ name: 'Мастер' })])
})
