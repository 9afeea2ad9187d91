import type { MiddlewareHandler } from 'hono'

/** Refuses requests with more bytes than this, whether or not they say how many come. */
export const atMost =
  (most: number): MiddlewareHandler =>
  async (context, next) => {
    const { raw } = context.req
    const announced = raw.headers.get('content-length')
    if (raw.body && (announced === null || Number(announced) > most)) {
      const body = await collect(raw.body, most)
      if (!body) return tooLarge()
      context.req.raw = new Request(raw.url, { method: raw.method, headers: raw.headers, body })
    }
    await next()
  }

/** Reads to the end in any case: who is still sending would miss the answer. */
async function collect(stream: ReadableStream<Uint8Array>, most: number) {
  const parts: Uint8Array[] = []
  let length = 0
  for await (const part of stream) {
    length += part.length
    if (length <= most) parts.push(part)
    else parts.length = 0
  }
  return length <= most ? Buffer.concat(parts) : undefined
}

/** Each surface has its own word for what people read. */
function tooLarge() {
  const text = 'Запрос слишком большой.'
  const answer = { code: 413, error_code: 'request_too_large', msg: text, message: text, error: text }
  return Response.json({ ...answer, hint: 'for_people' }, { status: 413 })
}
