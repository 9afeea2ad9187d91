import { Readable } from 'node:stream'
import type { IncomingMessage } from 'node:http'
import { expect, test } from 'vitest'
import { isPublicAddress } from './public-addresses.ts'
import { createVisit } from './visit.ts'

test.each([
  ['8.8.8.8', true],
  ['172.15.0.1', true],
  ['172.16.0.1', false],
  ['127.1.2.3', false],
  ['0.0.0.0', false],
  ['169.254.169.254', false],
  ['100.64.0.1', false],
  ['255.255.255.255', false],
  ['2a00:1450:4010:c0e::65', true],
  ['::1', false],
  ['fe80::1', false],
  ['fd00::1', false],
  ['::ffff:127.0.0.1', false],
  ['64:ff9b::7f00:1', false],
  ['2002:7f00:1::', false],
  ['localhost', false],
])('%s is public: %s', (address, expected) => expect(isPublicAddress(address)).toBe(expected))

/** A small internet: what each name stands for at each look-up, and what each page answers. */
function internet(names: Record<string, string[][]>, pages: Record<string, string>) {
  const connected: string[] = []
  const visit = createVisit({
    resolve: async (host) => names[host]?.shift() ?? [],
    async connect(url, address) {
      connected.push(`${url.hostname} at ${address}`)
      const page = pages[url.href]
      const [statusCode, headers] = page?.startsWith('to ')
        ? [302, { location: page.slice(3) }]
        : [page ? 200 : 404, {}]
      return Object.assign(Readable.from([Buffer.from(page ?? '')]), {
        statusCode,
        headers,
      }) as unknown as IncomingMessage
    },
  })
  const open = (url: string) => visit(url, { accept: '*/*', most: 5, signal: AbortSignal.timeout(1_000) })
  return { open, connected }
}

test('a name that turns private between two redirects is not followed', async () => {
  const names = { 'shop.org': [['8.8.8.8'], ['10.0.0.1']] }
  const { open, connected } = internet(names, {
    'https://shop.org/': 'to /secret',
    'https://shop.org/secret': 'inside',
  })
  await expect(open('https://shop.org/')).rejects.toThrow()
  expect(connected).toEqual(['shop.org at 8.8.8.8'])
})

test.each([
  ['https://127.0.0.1/'],
  ['https://[::1]/'],
  ['https://0x7f.1/'],
  ['http://shop.org/'],
  ['https://user:word@shop.org/'],
  ['https://mixed.org/'],
])('%s is never connected to', async (url) => {
  const { open, connected } = internet(
    { 'shop.org': [['8.8.8.8']], 'mixed.org': [['8.8.8.8', '192.168.0.1']] },
    {},
  )
  await expect(open(url)).rejects.toThrow()
  expect(connected).toEqual([])
})

test('redirects are followed a few times, and no more is read than asked for', async () => {
  const names = { 'a.org': Array.from({ length: 20 }, () => ['8.8.8.8']) }
  const { open, connected } = internet(names, {
    'https://a.org/': 'to /page',
    'https://a.org/page': 'long text',
    'https://a.org/loop': 'to /loop',
  })
  expect(await open('https://a.org/')).toMatchObject({
    complete: false,
    bytes: new TextEncoder().encode('long '),
  })
  connected.length = 0
  expect(await open('https://a.org/loop')).toBeUndefined()
  expect(connected).toHaveLength(6)
})
