/*
 * Runs `fileIn` against hand-built multipart requests. `form` wraps the content in a head and an
 * ending and streams it in pieces of a chosen size; `read` drains the parts and keeps their sizes
 * and joined bytes. The cases cover sizes around the part limit and endings that must be refused.
 */
import { expect, test } from 'vitest'
import { fileIn, PART_BYTES } from './form.ts'

const BORDER = '----WebKitFormBoundaryx7'

/** As browsers write it, in pieces of this size. */
function form(content: Uint8Array, { end = `\r\n--${BORDER}--\r\n`, pieces = 65_536 } = {}) {
  const head = `--${BORDER}\r\nContent-Disposition: form-data; name="file"; filename="Кот.png"\r\nContent-Type: image/png\r\n\r\n`
  const body = Buffer.concat([Buffer.from(head), content, Buffer.from(end)])
  let at = 0
  const stream = new ReadableStream<Uint8Array>({
    pull(controller) {
      if (at >= body.length) return controller.close()
      // `subarray` takes the old `at` before the second argument moves it on; past the end it is
      // cut short.
      controller.enqueue(body.subarray(at, (at += pieces)))
    },
  })
  const headers = { 'Content-Type': `multipart/form-data; boundary=${BORDER}` }
  return new Request('https://talvek.example', {
    method: 'POST',
    headers,
    body: stream,
    duplex: 'half',
  } as RequestInit)
}

async function read(request: Request) {
  const { name, type, parts } = await fileIn(request)
  const read: Buffer[] = []
  // Copied, because each part is a view of a window that the next one overwrites.
  for await (const part of parts) read.push(Buffer.from(part))
  return { name, type, sizes: read.map(({ length }) => length), bytes: Buffer.concat(read) }
}

const filled = (size: number) => new Uint8Array(size).fill(45) // dashes, as borders have them

// In the last case the 28-byte border starts 20 bytes after the second part, so it overruns the 32
// bytes looked at ahead and is found only after the window moves.
test.each([
  [0, 65_536, []],
  [5, 1, [5]],
  [PART_BYTES - 1, 65_536, [PART_BYTES - 1]],
  [PART_BYTES, 99_991, [PART_BYTES]],
  [PART_BYTES + 1, 65_536, [PART_BYTES, 1]],
  [2 * PART_BYTES + 20, 9 << 20, [PART_BYTES, PART_BYTES, 20]],
])('a file of %i bytes that comes %i at a time is taken in parts of %j', async (size, pieces, sizes) => {
  const content = filled(size)
  const file = await read(form(content, { pieces }))
  expect(file).toMatchObject({ name: 'Кот.png', type: 'image/png', sizes })
  expect(file.bytes.equals(content)).toBe(true)
})

test.each([
  ['the rest is missing', filled(100), { end: '' }],
  [
    'something follows',
    filled(100),
    { end: `\r\n--${BORDER}\r\nContent-Disposition: form-data; name="x"\r\n\r\ny\r\n--${BORDER}--\r\n` },
  ],
  [
    'a second file follows the first',
    Buffer.concat([filled(10), Buffer.from(`\r\n--${BORDER}\r\n\r\n`), filled(PART_BYTES)]),
    {},
  ],
])('a form is refused when %s', async (_, content, form_) => {
  // These refusals come while the parts are drained, so `fileIn` alone would not show them.
  await expect(read(form(content, form_))).rejects.toMatchObject({ code: 'INVALID' })
})
