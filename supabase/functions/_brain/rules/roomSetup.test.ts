import { expect, test } from 'vitest'
import { validateRoomSetup } from './roomSetup.ts'

const step = (key: string, more: object = {}) => ({
  key,
  title: key,
  objective: '',
  agentId: key === 'brain_verify' ? '' : 'a',
  dependsOn: [],
  requiredCapabilities: [],
  connectionTypes: [],
  toolKeys: [],
  ...more,
})
const proposal = (steps: object[], more: object = {}) => ({
  category: 'sales',
  agentIds: ['a', 'a'],
  connectionTypes: ['mail'],
  workflow: { steps },
  source: 'semantic',
  ...more,
})
const check = (reply: object) => validateRoomSetup(reply, new Set(['a', 'b']), new Set(['mail']))
const verify = step('brain_verify')
const many = (count: number) => Array.from({ length: count }, (_, at) => step(`s${at}`))

test.each<[string, object, boolean]>([
  ['one step and the check', proposal([step('one'), verify]), true],
  ['twenty steps', proposal([...many(19), verify]), true],
  ['twenty-one steps', proposal([...many(20), verify]), false],
  ['no check at the end', proposal([step('one')]), false],
  ['an agent without a step', proposal([step('one'), verify], { agentIds: ['a', 'b'] }), false],
  [
    'too many agents, although they are few',
    proposal([step('one'), verify], { agentIds: Array(20).fill('a') }),
    false,
  ],
  ['an unknown agent', proposal([step('one'), verify], { agentIds: ['c'] }), false],
  ['a capital letter in a key', proposal([step('One'), verify]), false],
  [
    'a step that waits for a later one',
    proposal([step('one', { dependsOn: ['brain_verify'] }), verify]),
    false,
  ],
  ['a tool twice', proposal([step('one', { toolKeys: ['x', 'x'] }), verify]), false],
  [
    'a service that the room does not have',
    proposal([step('one', { connectionTypes: ['ssh'] }), verify]),
    false,
  ],
  ['a service of our own', proposal([step('one', { connectionTypes: ['ruvo-room'] }), verify]), true],
  ['another source', proposal([step('one'), verify], { source: 'fixed' }), false],
])('%s', (_, reply, isTaken) => expect(!!check(reply)).toBe(isTaken))

test('long texts are cut, and what is risky is always asked about', () => {
  const title = `${'x'.repeat(199)}🎬 and more`
  const risky = step('one', { title, risk: 'high', approval: 'automatic' })
  expect(check(proposal([risky, verify]))?.workflow.steps[0]).toMatchObject({
    title: 'x'.repeat(199),
    approval: 'confirm',
  })
})
