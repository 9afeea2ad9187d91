import { withRequestDeadline } from '../../service/deadlines.ts'

const DELAYS_MS = [0, 600, 1600, 3200]
const PUT_MS = 120_000

/** Worth another attempt: the service is busy or in trouble, not against us. */
const passes = (status: number) => status >= 500 || [408, 425, 429].includes(status)

/** Puts one part at its signed address; repeating it does no harm. */
export async function uploadPart(
  fetch: typeof globalThis.fetch,
  url: string,
  body: Uint8Array,
  contentType: string,
) {
  let failure: unknown
  for (const delay of DELAYS_MS) {
    if (delay) await new Promise((resolve) => setTimeout(resolve, delay))
    let status: number
    try {
      const put = {
        method: 'PUT',
        body: body as Uint8Array<ArrayBuffer>,
        headers: { 'Content-Type': contentType },
      }
      const answer = await withRequestDeadline((signal) => fetch(url, { ...put, signal }), PUT_MS)
      if (answer.ok) return
      status = answer.status
    } catch (error) {
      failure = error instanceof Error ? error : new Error('Media upload failed')
      continue
    }
    failure = new Error(`Media upload failed (${status})`)
    if (!passes(status)) break
  }
  throw failure
}
