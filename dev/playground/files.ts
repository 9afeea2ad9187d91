// One message of every kind, its file made on the spot: photos are painted, sounds are sines, films are recorded.
import { attachmentOf } from '../../src/media/stickers/sending.ts'
import type { Attachment, Message } from '../../src/messaging/index.ts'
import { ME } from './people.ts'

/**
 * Makes attachments without fetching a file: canvas paintings become JPEG photos or frames of a
 * WebM film, and computed samples become WAV sound. Each result is a blob whose object URL and
 * size are spread into the attachment. `madeUpFiles` then wraps the attachments in messages, and a
 * shared counter gives them ids and times, so the order of its calls matters.
 */
const MINUTE = 60_000

/**
 * Returns `draw` along with the canvas, so that a film can paint the same scene again with the
 * disc shifted by `moved`, a fraction of the width.
 */
export function paint(width: number, height: number, hue: number) {
  const canvas = document.createElement('canvas')
  Object.assign(canvas, { width, height })
  const draw = (moved = 0) => {
    const brush = canvas.getContext('2d')!
    const sky = brush.createLinearGradient(0, 0, 0, height)
    sky.addColorStop(0, `hsl(${hue} 70% 62%)`)
    sky.addColorStop(1, `hsl(${hue + 40} 80% 84%)`)
    brush.fillStyle = sky
    // The sky covers the whole canvas, which also wipes out the previous frame.
    brush.fillRect(0, 0, width, height)
    brush.fillStyle = `hsl(${hue + 180} 60% 92%)`
    brush.beginPath()
    // An end angle of 7 is more than a full turn (about 6.28), so the circle closes.
    brush.arc(width * (0.3 + moved), height * 0.35, Math.min(width, height) * 0.14, 0, 7)
    brush.fill()
    brush.fillStyle = `hsl(${hue + 60} 35% 34%)`
    // Centres lie a quarter of the width apart, from -0.25 to 1.25 widths, so the hills run past
    // both edges. Heights repeat in threes: 0.18, 0.23, 0.28; hill -1 gets 0.13, because the
    // remainder is negative.
    for (let hill = -1; hill < 6; hill += 1) {
      brush.beginPath()
      brush.ellipse((hill * width) / 4, height, width / 4, height * (0.18 + (hill % 3) * 0.05), 0, 0, 7)
      brush.fill()
    }
  }
  draw()
  return { canvas, draw }
}

const addressOf = (blob: Blob) => ({ localUri: URL.createObjectURL(blob), size: blob.size })

async function photo(width: number, height: number, hue: number) {
  const { canvas } = paint(width, height, hue)
  const blob = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, 'image/jpeg'))
  return { kind: 'image' as const, mimeType: 'image/jpeg', width, height, ...addressOf(blob!) }
}

async function film(width: number, height: number, hue: number) {
  const { canvas, draw } = paint(width, height, hue)
  // The stream takes at most 24 frames a second, and only when the canvas is painted, hence the
  // steady redrawing below.
  const recorder = new MediaRecorder(canvas.captureStream(24), { mimeType: 'video/webm' })
  const parts: Blob[] = []
  recorder.addEventListener('dataavailable', ({ data }) => parts.push(data))
  recorder.start()
  const start = performance.now()
  while (performance.now() - start < 1000) {
    // The disc starts at 0.3 of the width; after 500 ms `moved` is 0.25, which puts it at 0.55.
    draw(((performance.now() - start) / 1000) * 0.5)
    await new Promise(requestAnimationFrame)
  }
  // The recorder hands over its last data before it fires `stop`, so `parts` is complete only
  // after this wait. The listener goes on first so that the event can't be missed.
  await new Promise<unknown>((resolve) => {
    recorder.addEventListener('stop', resolve)
    recorder.stop()
  })
  const file = addressOf(new Blob(parts, { type: 'video/webm' }))
  return { kind: 'video' as const, mimeType: 'video/webm', durationMs: 1000, width, height, ...file }
}

function voice(seconds: number) {
  const rate = 8000
  // A 440 Hz tone, with 6.28 standing in for a full turn; dividing by 4 holds the peaks at a
  // quarter of full volume.
  const samples = Float32Array.from(
    { length: rate * seconds },
    (_, at) => Math.sin((at * 440 * 6.28) / rate) / 4,
  )
  // 44 bytes: 12 for RIFF and WAVE, 24 for the format chunk, 8 for the head of the data chunk.
  // Numbers are little-endian, hence each `true`.
  const header = new DataView(new ArrayBuffer(44))
  const text = (at: number, letters: string) =>
    Array.from(letters).forEach((letter, index) => header.setUint8(at + index, letter.charCodeAt(0)))
  text(0, 'RIFF')
  // The RIFF size leaves out its own first 8 bytes, so 36 of the 44 count. Three seconds are
  // 24,000 samples or 96,000 bytes, which gives 96,036.
  header.setUint32(4, 36 + samples.byteLength, true)
  text(8, 'WAVEfmt ')
  header.setUint32(16, 16, true)
  header.setUint16(20, 3, true) // floating point
  header.setUint16(22, 1, true)
  header.setUint32(24, rate, true)
  // Bytes per second: 8000 samples of 4 bytes each, 32,000.
  header.setUint32(28, rate * 4, true)
  header.setUint16(32, 4, true)
  header.setUint16(34, 32, true)
  text(36, 'data')
  header.setUint32(40, samples.byteLength, true)
  const file = addressOf(new Blob([header, samples], { type: 'audio/wav' }))
  return { kind: 'audio' as const, mimeType: 'audio/wav', durationMs: seconds * 1000, ...file }
}

/** The newest messages of a chat, in the order in which they were written. */
export async function madeUpFiles(conversationId: string): Promise<Message[]> {
  // Goes up with each call of `message`. The array below is evaluated in order, even across its
  // awaits, so the first message is dated 39 minutes ago and each later one a minute nearer to
  // now.
  let count = 0
  const message = (
    mine: boolean,
    attachment: Omit<Attachment, 'id'> | undefined,
    fields: Partial<Message> = {},
  ) => {
    // The message and its attachment share this id, but `fields` comes last and may replace the
    // message's own, as it does for the album.
    const id = `${conversationId}-file-${(count += 1)}`
    return {
      id,
      conversationId,
      senderId: mine ? ME : conversationId,
      plaintext: attachment?.caption ?? '',
      kind: attachment?.kind ?? 'text',
      createdAt: new Date(Date.now() + count * MINUTE - 40 * MINUTE).toISOString(),
      status: 'read',
      attachment: attachment && { id, ...attachment },
      ...fields,
    } satisfies Message
  }

  const album = await Promise.all([
    photo(1200, 900, 200),
    photo(900, 1200, 20),
    photo(1000, 1000, 120),
    photo(1600, 900, 280),
  ])
  // Settled before any message exists, because each photo of the album carries the ids and sizes
  // of all four. The first id also names the album.
  const ids = album.map((_, index) => `${conversationId}-album-${index}`)
  const items = album.map(({ width, height }, index) => ({ messageId: ids[index], width, height }))
  const note = await film(360, 360, 320)
  const reactions = [{ emoji: '❤️', userIds: [ME, conversationId] }]

  return [
    message(false, await photo(1600, 1000, 205), { reactions }),
    message(true, { ...(await photo(900, 1400, 30)), caption: 'Утро у озера, вода как стекло' }),
    ...album.map((one, index) =>
      message(false, { ...one, album: { id: ids[0], index, items } }, { id: ids[index] }),
    ),
    message(true, await film(640, 360, 170)),
    message(false, { ...note, videoNote: { version: 1 } }),
    message(false, voice(12)),
    message(true, voice(3)),
    message(false, {
      kind: 'document',
      mimeType: 'text/plain',
      fileName: 'Маршрут вдоль озера.txt',
      ...addressOf(new Blob(['Три стоянки, родник у мельницы.'], { type: 'text/plain' })),
    }),
    message(true, attachmentOf('funny-drama-cat-judgment')),
    message(false, undefined, { plaintext: '👍' }),
    message(true, undefined, { plaintext: 'Вот и всё, что умеет этот чат' }),
  ]
}
