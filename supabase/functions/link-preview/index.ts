/*
 * Takes an address from a signed-in caller, fetches the page on the server and answers with its
 * title, text and picture. The page goes through decode and describe, and any image address found
 * there is resolved against the page's own address and fetched by a second visit. Both visits
 * share one abort signal, so the 12 seconds cover the whole request.
 */
import { Buffer } from 'node:buffer'
import { forCallers, Refusal, text } from '../_platform/function.ts'
import { createVisit, type Visited } from '../_platform/visit.ts'
import { decode, describe } from './describe.ts'

const PAGE_BYTES = 1_000_000
const IMAGE_CHARACTERS = 450_000
const DEADLINE_MS = 12_000

const visit = createVisit()

/** Title, text and picture of a linked page, so that a reader's own address stays unknown to it. */
export default forCallers(async ({ body }) => {
  const url = text(body, 'url')
  const signal = AbortSignal.timeout(DEADLINE_MS)
  try {
    const page = await visit(url, { accept: 'text/html', most: PAGE_BYTES, signal })
    if (!page || !/^(text\/html|application\/xhtml\+xml)/i.test(page.type)) throw new Error('no page')
    const { image, ...description } = describe(decode(page.bytes, page.type))
    return {
      preview: {
        url,
        ...description,
        image: image ? await picture(new URL(image, page.url).href, signal) : null,
      },
    }
  } catch {
    throw new Refusal(422, 'Не удалось открыть ссылку.')
  }
})

/** The card does without a picture that fails, is too big or is none. */
async function picture(url: string, signal: AbortSignal) {
  // Base64 turns 3 bytes into 4 characters, and the 100 leaves room for the prefix: 337,400 bytes
  // become 449,868 characters, within 450,000.
  const most = Math.floor(IMAGE_CHARACTERS * 0.75) - 100
  const image = await visit(url, { accept: 'image/webp,image/png,image/jpeg', most, signal }).catch(
    () => undefined,
  )
  const type = image?.complete && imageType(image)
  return type ? `data:${type};base64,${Buffer.from(image.bytes).toString('base64')}` : null
}

function imageType({ bytes }: Visited) {
  const start = Buffer.from(bytes.subarray(0, 12)).toString('latin1')
  if (start.startsWith('\xff\xd8\xff')) return 'image/jpeg'
  if (start.startsWith('\x89PNG\r\n')) return 'image/png'
  // Bytes 4 to 7 hold a size and may be anything, also a line break, hence the s flag.
  return /^RIFF.{4}WEBP$/s.test(start) ? 'image/webp' : undefined
}
