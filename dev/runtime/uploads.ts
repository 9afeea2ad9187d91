// Byte arrays of the page: they come over the loopback server, because a text of the debugging protocol would have
// to spell them out.
import type { Loopback } from './loopback.ts'

export type Uploads = ReturnType<typeof createUploads>

export function createUploads({ loopback }: { loopback: Loopback }) {
  const blocks = new Map<string, PromiseWithResolvers<Uint8Array>>()

  // The message that names a byte array may arrive before the bytes do, or after.
  function blockOf(name: string) {
    let block = blocks.get(name)
    if (!block) {
      blocks.set(name, (block = Promise.withResolvers()))
      block.promise.catch(() => {}) // when a page leaves in the middle, nobody may be waiting
    }
    return block
  }

  const address = loopback.open(async (name, request, response) => {
    const block = blockOf(name)
    try {
      const bytes = new Uint8Array(Number(request.headers['content-length']))
      let size = 0
      for await (const part of request as AsyncIterable<Buffer>) {
        bytes.set(part, size)
        size += part.length
      }
      block.resolve(bytes)
    } catch (error) {
      block.reject(error)
    }
    response.end()
  })

  return {
    address,
    async take(name: string): Promise<Uint8Array> {
      try {
        return await blockOf(name).promise
      } finally {
        blocks.delete(name)
      }
    },
  }
}
