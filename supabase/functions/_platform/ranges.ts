type Bytes = {
  size: number
  /** Both ends included. */
  read: (start: number, end: number) => ReadableStream<Uint8Array>
  headers: Record<string, string>
}

/** Answers with all bytes of a file, or with those that the request names. */
export function serveBytes(request: Request, { size, read, headers }: Bytes): Response {
  const asked = /^bytes=(\d*)-(\d*)$/.exec(request.headers.get('range') ?? '')
  const [start, end] = asked ? bounds(asked[1], asked[2], size) : [0, size - 1]
  if (asked && start > end) {
    return new Response(null, { status: 416, headers: { 'Content-Range': `bytes */${size}` } })
  }
  const answer: Record<string, string> = {
    ...headers,
    'Content-Length': String(end - start + 1),
    'Accept-Ranges': 'bytes',
    'X-Content-Type-Options': 'nosniff',
  }
  if (request.method === 'HEAD') return new Response(null, { headers: answer })
  if (asked) answer['Content-Range'] = `bytes ${start}-${end}/${size}`
  return new Response(size ? read(start, end) : null, { status: asked ? 206 : 200, headers: answer })
}

/** `500-`, `0-499` or `-500`, the last of them counted from the end. */
function bounds(first: string, last: string, size: number): [number, number] {
  if (!first) return last ? [Math.max(0, size - Number(last)), size - 1] : [1, 0]
  return [Number(first), last ? Math.min(Number(last), size - 1) : size - 1]
}
