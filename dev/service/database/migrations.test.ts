/*
 * Checks `ordered` on bare file names: a clash names both files, a missing number names its file,
 * and accepted names come back sorted, without files that aren't `.sql`.
 */
import { expect, test } from 'vitest'
import { ordered } from './migrations.ts'

test('two migrations with one number are both named, and one without a number too', () => {
  expect(() => ordered(['20261231125000_calls.sql', '0001_people.sql', '20261231125000_bots.sql'])).toThrow(
    /20261231125000_bots\.sql and 20261231125000_calls\.sql/,
  )
  expect(() => ordered(['calls.sql'])).toThrow(/calls\.sql/)
  expect(ordered(['20261231125000_calls.sql', '0001_people.sql', '.DS_Store'])).toMatchObject([
    { version: '0001', name: 'people' },
    { version: '20261231125000', name: 'calls' },
  ])
})
