/*
 * Makes and checks signed addresses for the parts of a file. Both directions use the same `sign`,
 * so a change to method, path, part, size or end breaks the signature, and nothing has to be
 * stored about addresses given out.
 */
import { createHmac, timingSafeEqual } from 'node:crypto'
import type { StoredFile } from '../../../../supabase/functions/_platform/platform.ts'

export type Addresses = ReturnType<typeof createAddresses>

/** An address is the right to read or write one part of one size until its end. */
export function createAddresses({ secret, url }: { secret: string; url: () => string }) {
  const sign = (method: string, path: string, part: number, size: number, end: number) =>
    createHmac('sha256', secret).update(`media:${method}:${path}:${part}:${size}:${end}`).digest('base64url')

  return {
    ofParts(method: 'GET' | 'PUT', { path, byteSize, partSize, seconds }: StoredFile) {
      const end = Math.floor(Date.now() / 1000) + seconds
      // With 10 bytes in parts of 4 there are three addresses, signed for 4, 4 and 2 bytes. An
      // empty file gets none.
      return Array.from({ length: Math.ceil(byteSize / partSize) }, (_, part) => {
        const size = Math.min(partSize, byteSize - part * partSize)
        return `${url()}/media/v1/${path}/${part}?exp=${end}&sig=${sign(method, path, part, size, end)}`
      })
    },
    isGood(method: 'GET' | 'PUT', path: string, part: number, size: number, query: URLSearchParams) {
      const end = Number(query.get('exp'))
      const expected = Buffer.from(sign(method, path, part, size, end))
      const given = Buffer.from(query.get('sig') ?? '')
      // A missing `exp` counts as 0 and has long passed. Lengths are compared first because
      // `timingSafeEqual` throws when they differ.
      return end > Date.now() / 1000 && given.length === expected.length && timingSafeEqual(given, expected)
    },
  }
}
