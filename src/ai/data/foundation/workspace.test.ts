/*
 * Checks how a person's document is read and rewritten, against a store in memory. `who` plays the
 * account and can change in the middle of a test, and `stored` looks at the text that was really
 * written.
 */
import { beforeEach, expect, test } from 'vitest'
import { storageKeys } from '../../../page/storage/keys.ts'
import { createMemoryStore } from '../../../service/testing/stores.ts'
import { createAskers } from './workspace.ts'

let keyValue: ReturnType<typeof createMemoryStore>
let who: string | null
let asker: ReturnType<typeof createAskers>

beforeEach(() => {
  keyValue = createMemoryStore()
  who = 'anna'
  asker = createAskers({ keyValue, userId: () => who })
})

const stored = (owner: string) =>
  JSON.parse(keyValue.values.get(storageKeys.aiWorkspace(owner)) ?? 'null') as object | null
/**
 * Asks for a new asker at each call, so the change belongs to whoever `who` names at that moment.
 */
const setStatus = (agent: string, status: string) =>
  asker().change((workspace) => void (workspace.agentStatuses[agent] = status))

test('changes that are made at the same time are all kept, each for its own person', async () => {
  // Without the queue both would start from the empty document, and the later write would lose the
  // other's status.
  await Promise.all([setStatus('a', 'paused'), setStatus('b', 'active')])
  who = null
  await setStatus('c', 'paused')
  expect(stored('anna')).toMatchObject({ agentStatuses: { a: 'paused', b: 'active' } })
  expect(stored('local')).toMatchObject({ agentStatuses: { c: 'paused' } })
})

test('what ends after the account has changed is written nowhere', async () => {
  const anna = asker()
  who = 'boris'
  // The asker is still Anna's while `userId` now says Boris, so the edit runs, nothing is written
  // and the promise still resolves.
  await anna.change((workspace) => void (workspace.agentStatuses['a'] = 'paused'))
  expect(keyValue.values).toEqual(new Map())
})

test('a document that could not be read is not replaced', async () => {
  await setStatus('a', 'paused')
  const { get } = keyValue
  keyValue.get = () => Promise.reject(new Error('busy'))
  // Reading hides the failure, but a change must reject before it writes, or an empty document
  // would replace the stored one.
  expect((await asker().read()).agentStatuses).toEqual({})
  await expect(setStatus('b', 'active')).rejects.toThrow('busy')
  keyValue.get = get
  // Also shows that a failed change doesn't block those queued after it.
  await setStatus('c', 'active')
  expect(stored('anna')).toMatchObject({ agentStatuses: { a: 'paused', c: 'active' } })
})

// An unknown field such as `more` is dropped without a copy; broken JSON or a field of the wrong
// shape puts the whole old text aside.
test.each([
  { text: '{"agentStatuses":{"a":"paused"},"more":1}', kept: { a: 'paused' }, isAside: false },
  { text: 'null', kept: {}, isAside: false },
  { text: '{"agentStatuses":{"a":"pau', kept: {}, isAside: true },
  { text: '{"agentStatuses":{"a":"paused"},"projects":7}', kept: { a: 'paused' }, isAside: true },
])('$text is made whole by the next change, and kept aside if anything was lost', async (stray) => {
  keyValue.values.set(storageKeys.aiWorkspace('anna'), stray.text)
  await setStatus('b', 'active')
  expect(stored('anna')).toEqual({
    rooms: {},
    drafts: {},
    installedListingIds: [],
    projects: [],
    agentStrategies: {},
    agentPermissions: {},
    installations: {},
    agentStatuses: { ...stray.kept, b: 'active' },
  })
  const aside = keyValue.values.get(storageKeys.aiWorkspaceUnreadable('anna'))
  expect(aside).toBe(stray.isAside ? stray.text : undefined)
})
