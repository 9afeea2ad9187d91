import { expect, test } from 'vitest'
import { createVault } from './vault.ts'

test('only the same key opens a secret, and nothing else that was written there', async () => {
  const vault = createVault('a key of the service')
  const sealed = await vault.seal('секрет 🔑')
  expect(sealed).not.toBe(await vault.seal('секрет 🔑'))
  expect(await createVault('a key of the service').open(sealed)).toBe('секрет 🔑')
  await expect(createVault('another').open(sealed)).rejects.toThrow()
  await expect(vault.open(`${sealed.slice(0, -8)}AAAAAAA=`)).rejects.toThrow()
  await expect(createVault(undefined).seal('x')).rejects.toMatchObject({
    code: 'SERVER_SECRET_NOT_CONFIGURED',
  })
})
