import { expect, test } from 'vitest'
import { createReach } from './reach.ts'

test.each([
  'http://example.org/',
  'https://name:word@example.org/',
  'https://127.0.0.1/',
  'https://inside.org/',
])('%s is never connected to', async (address) => {
  const reach = createReach(async () => ['8.8.8.8', '192.168.0.1'])
  await expect(reach(address, { method: 'POST', body: '{}' })).rejects.toMatchObject({ code: 'NOT_PUBLIC' })
})
