import { Buffer } from 'node:buffer'
import { invalid } from '../input.ts'

export const PART_BYTES = 4 << 20
const MOST_HEAD_BYTES = 16 << 10

export type SentFile = {
  name: string
  type: string
  /** Each full but the last, and good until the next one is asked for. */
  parts: AsyncGenerator<Uint8Array<ArrayBuffer>>
}

/** The one file of a form, as it arrives: read as a whole, 50 MB would keep everybody else waiting for a second. */
export async function fileIn({ headers, body }: Request): Promise<SentFile> {
  const contentType = headers.get('content-type') ?? ''
  const [, quoted, plain] =
    /^multipart\/form-data\b.*;\s*boundary=(?:"([^"]+)"|([^\s;"]+))/i.exec(contentType) ?? []
  const boundary = quoted ?? plain
  if (!body || !boundary || boundary.length > 70) throw invalid()
  const reader = body.getReader()
  const border = Buffer.from(`\r\n--${boundary}`)

  let begun = Buffer.alloc(0)
  while (!begun.includes('\r\n\r\n')) {
    const { value } = await reader.read()
    if (!value || begun.length > MOST_HEAD_BYTES) throw invalid()
    begun = Buffer.concat([begun, value])
  }
  const start = begun.indexOf('\r\n\r\n') + 4
  // the platform reads the head best: as a form whose file is empty
  const empty = Buffer.concat([begun.subarray(0, start), border, Buffer.from('--\r\n')])
  const form = await new Response(empty, { headers: { 'Content-Type': contentType } })
    .formData()
    .catch(() => undefined)
  const file = form?.get('file')
  if (!(file instanceof Blob)) throw invalid()
  return { name: file.name, type: file.type, parts: partsOf(reader, begun.subarray(start), border) }
}

async function* partsOf(
  reader: ReadableStreamDefaultReader<Uint8Array>,
  first: Uint8Array,
  border: Buffer,
): SentFile['parts'] {
  // a part and what may end the form: so a border never lies across two looks
  const window = Buffer.alloc(PART_BYTES + border.length + '--\r\n'.length)
  let filled = 0
  try {
    for (let chunk: Uint8Array | undefined = first; chunk; chunk = (await reader.read()).value) {
      for (let rest = chunk; rest.length;) {
        if (filled === window.length) {
          const end = window.indexOf(border)
          if (end >= 0 && end < PART_BYTES) throw invalid('В форме должен быть один файл.')
          yield window.subarray(0, PART_BYTES)
          window.copyWithin(0, PART_BYTES)
          filled -= PART_BYTES
        }
        const fits = rest.subarray(0, window.length - filled)
        window.set(fits, filled)
        filled += fits.length
        rest = rest.subarray(fits.length)
      }
    }
    const left = window.subarray(0, filled)
    const end = left.indexOf(border)
    if (end < 0) throw invalid('Файл загружен не полностью. Отправьте его ещё раз.')
    if (!/^--(\r\n)?$/.test(left.toString('latin1', end + border.length)))
      throw invalid('В форме должен быть один файл.')
    for (let at = 0; at < end; at += PART_BYTES) yield left.subarray(at, Math.min(at + PART_BYTES, end))
  } finally {
    // whoever is still sending would miss the answer
    while (
      await reader.read().then(
        ({ done }) => !done,
        () => false,
      )
    );
  }
}
