/*
 * Checks how values from the service are read when something is missing, unknown or written in an
 * older way. Strategies, permissions and listings go through tables that pair a stored value with
 * what should come out, and templates and connections have tests of their own. The expected result
 * is either a fallback or `undefined`, which tells the caller to leave the row out.
 */
import { expect, test } from 'vitest'
import { OFFICIAL_AGENT_TEMPLATES } from '../catalogue/index.ts'
import {
  agentListingFromRow,
  agentPermissionsFromRow,
  agentTemplateFromRow,
  projectConnectionFromRow,
  readModelStrategy,
} from './index.ts'

// A model id beside 'auto' is dropped. A model id that is a number, a custom strategy without its
// connection, or one route without a task type makes the whole strategy unreadable, while an empty
// list of routes is still valid.
test.each([
  [{ mode: 'auto', modelId: 'gpt-5.4' }, { mode: 'auto' }],
  [{ mode: 'dynamic_routing' }, { mode: 'dynamic' }],
  [{ mode: 'fixed', modelId: 7 }, undefined],
  [{ mode: 'custom', modelId: 'x' }, undefined],
  [
    { mode: 'routing', routes: [] },
    { mode: 'routing', routes: [] },
  ],
  [{ mode: 'routing', routes: [{ taskType: 'a', modelId: 'x' }, { modelId: 'y' }] }, undefined],
  ['auto', undefined],
  [null, undefined],
])('the strategy %j reads as %j', (stored, read) => expect(readModelStrategy(stored)).toEqual(read))

// The word 'perhaps' costs `draft` its key, but the key `payments` stays because its word is
// known. Null gets the usual permissions and an empty object doesn't.
test.each([
  [
    {
      read: 'automatic',
      write: 'confirm',
      external_action: 'forbidden',
      draft: 'perhaps',
      payments: 'read_only',
    },
    { read: 'auto', write: 'approval', external_action: 'blocked', payments: 'read_only' },
  ],
  [{}, {}],
  [null, { read: 'auto', draft: 'auto', write: 'approval', external_action: 'approval' }],
])('the permissions %j read as %j', (stored, read) => expect(agentPermissionsFromRow(stored)).toEqual(read))

/**
 * Holds just the fields that a template can't do without. The empty description and instructions
 * pass, since they are still text.
 */
const template = {
  id: 'x',
  name: 'Агент',
  description: '',
  category: 'other',
  role: 'Помогает',
  instructions: '',
  model_strategy: { mode: 'auto' },
}

test('an agent that lacks something gets what is usual, and none without instructions or a model', () => {
  // An empty address counts as no avatar, and no built-in agent has the id 'x', so the sparkle is
  // what remains.
  const read = agentTemplateFromRow({ ...template, owner_type: 'martian', avatar_url: '' })
  expect(read).toMatchObject({
    ownerType: 'user',
    avatar: '✨',
    purpose: 'Помогает',
    modelProfile: 'balanced',
  })
  // This id belongs to a built-in agent, whose own avatar comes before the sparkle.
  expect(agentTemplateFromRow({ ...template, id: 'ruvo-core-001' })?.avatar).toBe('📣')
  // Null is no text, unlike the empty instructions above, so the row is refused.
  expect(agentTemplateFromRow({ ...template, instructions: null })).toBeUndefined()
  expect(agentTemplateFromRow({ ...template, model_strategy: { mode: 'magic' } })).toBeUndefined()
})

test.each([
  [
    { price_amount: '4.90', currency: null },
    { priceAmount: 4.9, currency: 'EUR' },
  ],
  [{ creator_id: 'me' }, { creatorId: 'self', authorName: 'You' }],
  [{ creator_id: 'other' }, { creatorId: 'other', authorName: 'Talvek' }],
  [
    { creator_id: null, rating: '4.5' },
    { creatorId: 'community', rating: 4.5 },
  ],
])('a listing with %j shows %j', (row, shown) => {
  // The reader is signed in as 'me', so that creator alone becomes 'self'. Just the fields named
  // in the table are compared.
  const [agent] = OFFICIAL_AGENT_TEMPLATES
  const listing = { id: 'l', agent_template_id: agent.id, title: 'Агент', category: 'other', ...row }
  expect(agentListingFromRow(listing, agent, 'me')).toMatchObject(shown)
})

test('a listing without a price has no currency either', () => {
  const [agent] = OFFICIAL_AGENT_TEMPLATES
  // The currency is there on purpose: it has to vanish along with the missing amount.
  const row = { id: 'l', agent_template_id: agent.id, title: 'Агент', category: 'other', currency: 'USD' }
  expect(agentListingFromRow({ ...row, price_amount: null }, agent, null)).not.toHaveProperty('currency')
})

test('a connection of an unknown kind is left out, and one that doesn’t work can be made again', () => {
  const row = { id: 'c', project_id: 'p', connection_type: 'gmail', status: 'pending' }
  expect(projectConnectionFromRow(row)).toMatchObject({ name: 'Email', status: 'available' })
  expect(projectConnectionFromRow({ ...row, connection_type: 'pigeons' })).toBeUndefined()
})
