/*
 * Checks how names are turned into Latin sounds, which queries find a person, and when a handle
 * made from the id is hidden from others but still given to its owner.
 */
import { expect, test } from 'vitest'

import { matchesPeopleSearch, ownProfileIdentifier, peopleSearchKey, publicProfileHandle } from './names.ts'

test.each([
  ['Щукин', 'shchukin'],
  ['Пётр', 'pyotr'],
  ['Євген Їжак', 'yevgen yizhak'],
  ['Объект Ґанок', 'obekt ganok'],
  ['İlker', 'ilker'],
])('%s sounds like %s', (name, key) => expect(peopleSearchKey(name)).toBe(key))

// Only the beginning of the name counts, so the surname alone finds nobody. "@" limits the search
// to handles, and it isn't counted among the two letters needed.
test.each([
  ['ol', true],
  [' ОЛЬГ ', true],
  ['иванова', false],
  ['@ol', false],
  ['@star', true],
  ['о', false],
  ['@s', false],
  ['о'.repeat(81), false],
])('"%s" finds Ольга Иванова: %s', (query, found) => {
  expect(matchesPeopleSearch({ id: '1', handle: 'star_7', displayName: 'Ольга Иванова' }, query)).toBe(found)
})

test('a name that the service made up is shown to nobody else', () => {
  const id = '0a1b2c3d-0000-4000-8000-123456789abc'
  const user = { id, handle: 'u_0a1b2c3d00004000800012' }
  expect(publicProfileHandle(user)).toBe('')
  expect(publicProfileHandle({ id, handle: user.handle.slice(0, -1) })).not.toBe('')
  expect(ownProfileIdentifier({ ...user, phone: '+380501234567' })).toBe('+380501234567')
  expect(ownProfileIdentifier(user)).toBe(`@${user.handle}`)
})
