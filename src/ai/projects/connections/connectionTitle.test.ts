/*
 * Checks how a stored name becomes a title: the service part is translated, the given part kept.
 */
import { expect, test } from 'vitest'
import type { Translate } from '../../../i18n/index.ts'
import { connectionTitle } from './connectionTitle.ts'

const t = ((key: string) => (key.includes('gmail') ? 'Почта' : key)) as Translate
const title = (name: string, status: 'connected' | 'available' = 'connected') =>
  connectionTitle(t, {
    id: 'one',
    projectId: 'one',
    type: 'gmail',
    name,
    purpose: '',
    authType: 'oauth',
    status,
  })

// Only the first dot divides: in the second case it is found at 5, and all from 8 on is the given
// name, trimmed.
test.each([
  ['Email · Магазин', 'Почта · Магазин'],
  ['Email · Магазин · склад ', 'Почта · Магазин · склад'],
  ['Email', 'Почта'],
  ['Email · ', 'Почта'],
])('%j is shown as %j', (name, shown) => expect(title(name)).toBe(shown))

test('what is yet to be connected has no name of its own', () => {
  expect(title('Email · Магазин', 'available')).toBe('Почта')
})
