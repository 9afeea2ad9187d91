const MAX_BYTES = 100 * 1024 ** 2
const DEADLINE_MS = 30_000

/** The whole file in memory, unless it turns out to be too large for that. Its type is what its source says. */
export async function fetchMedia(uri: string): Promise<Blob> {
  const { ok, headers, body } = await fetch(uri, {
    credentials: 'omit',
    referrerPolicy: 'no-referrer',
    signal: AbortSignal.timeout(DEADLINE_MS),
  })
  if (!ok || !body || Number(headers.get('content-length')) > MAX_BYTES) throw new Error('Media unavailable')
  const parts: Uint8Array<ArrayBuffer>[] = []
  let size = 0
  for await (const part of body) {
    size += part.length
    if (size > MAX_BYTES) throw new Error('Media too large') // which also ends the reading
    parts.push(part)
  }
  if (!size) throw new Error('Empty media')
  const type = (headers.get('content-type') ?? '').split(';')[0].trim().toLowerCase()
  return new Blob(parts, { type })
}
