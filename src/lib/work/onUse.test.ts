/*
 * Checks that a failed load is not kept: the first use rejects, then two simultaneous uses share
 * one new load, so `load` runs twice, not three times.
 */
import { expect, test, vi } from 'vitest'
import { onUse } from './onUse.ts'

test('code that could not be read is read again at the next use, and then once for all', async () => {
  const load = vi.fn(async () => ({ greet: async (name: string) => `Hello ${name}` }))
  load.mockRejectedValueOnce(new Error('no file'))
  const { greet } = onUse({ greet: true }, load)
  await expect(greet('Anna')).rejects.toThrow('no file')
  expect(await Promise.all(['Anna', 'Boris'].map(greet))).toEqual(['Hello Anna', 'Hello Boris'])
  expect(load).toHaveBeenCalledTimes(2)
})
