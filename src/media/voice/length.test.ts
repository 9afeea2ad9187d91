/*
 * Builds small MP4 files out of nested boxes and checks which length is read from them. The
 * helpers stack up: words make numbers, boxes wrap content, and tracks wrap headers. Each case
 * runs through the strict reader, which must give the length or fail, and through the forgiving
 * one, which must fall back to the measured 77.
 */
import { expect, test } from 'vitest'

import { readM4aDurationMs, recordedVoiceDurationMs } from './length.ts'

type Part = string | Uint8Array<ArrayBuffer> | Blob

/**
 * Four bytes each, the highest first, as setUint32 writes them unless told otherwise.
 */
const words = (...values: number[]) => {
  const view = new DataView(new ArrayBuffer(values.length * 4))
  values.forEach((value, index) => view.setUint32(index * 4, value))
  return new Uint8Array(view.buffer)
}
/**
 * The size in front counts its own eight bytes of head too.
 */
const box = (type: string, ...inside: Part[]) => {
  const content = new Blob(inside)
  return new Blob([words(content.size + 8), type, content])
}
/**
 * A size of 1 says that the real one follows in 64 bits, here as a high and a low word. It can be
 * overstated: 2^60 becomes 2^28 and 0.
 */
const wide = (type: string, inside: Blob, size = inside.size + 16) =>
  new Blob([words(1), type, words(Math.floor(size / 2 ** 32), size % 2 ** 32), inside])

/**
 * 24 bytes, with the scale at byte 12 and the duration at byte 16.
 */
const header = (scale: number, duration: number) => box('mdhd', words(0, 0, 0, scale, duration, 0))
/**
 * The first byte is 1, the version with long numbers: 36 bytes, the scale at 20 and the duration
 * in the eight bytes from 24.
 */
const header64 = (scale: number, duration: number) =>
  box('mdhd', words(2 ** 24, 0, 0, 0, 0, scale, 0, duration, 0))
const track = (handler: string, ...inside: Part[]) =>
  box('trak', box('mdia', box('hdlr', words(0, 0), handler), ...inside))
const sound = track('soun', header(1000, 2500))
const data = box('mdat', 'x')
/**
 * With 250 of them the reader meets exactly 256 boxes: these, moov, mdat, trak, mdia, hdlr and
 * mdhd. One more is too many.
 */
const fillers = (count: number) => Array.from({ length: count }, () => box('free'))

test.each<[name: string, file: Part[], expected: number | 'none']>([
  ['plain', [box('moov', sound), data], 2500],
  ['its index last', [data, box('moov', sound)], 2500],
  ['half a millisecond', [box('moov', track('soun', header(2000, 3))), data], 2],
  ['a film before the sound', [box('moov', track('vide', header(1, 9)), sound), data], 2500],
  ['long numbers', [wide('moov', track('soun', header64(1000, 700))), data], 700],
  ['a last box without an end', [box('moov', sound), words(0), 'mdat', 'x'], 2500],
  ['no sound inside', [box('moov', sound), box('mdat')], 'none'],
  ['the first sound track decides', [box('moov', track('soun'), sound), data], 'none'],
  ['unknown length', [box('moov', track('soun', header(1000, 2 ** 32 - 1))), data], 'none'],
  ['no scale', [box('moov', track('soun', header(0, 5))), data], 'none'],
  ['stray bytes', [box('moov', sound), data, 'abc'], 'none'],
  ['a box larger than the file', [box('moov', sound), words(99), 'mdat'], 'none'],
  ['a box of 2^60 bytes', [box('moov', sound), wide('mdat', data, 2 ** 60)], 'none'],
  ['a box smaller than its head', [box('moov', sound), words(7), 'mdat'], 'none'],
  ['250 boxes more', [...fillers(250), box('moov', sound), data], 2500],
  ['251 boxes more', [...fillers(251), box('moov', sound), data], 'none'],
])('%s', async (_, parts, expected) => {
  // Capitals and a codec after the type must not hide that it is MP4.
  const file = new Blob(parts, { type: 'audio/MP4; codecs=mp4a.40.2' })
  const length = readM4aDurationMs(file).catch((error: Error) => error.message)
  expect(await length).toBe(expected === 'none' ? 'voice_duration_unavailable' : expected)
  expect(await recordedVoiceDurationMs(file, 77)).toBe(expected === 'none' ? 77 : expected)
  // The same bytes under another type aren't read at all.
  expect(await recordedVoiceDurationMs(new Blob(parts, { type: 'audio/webm' }), 77)).toBe(77)
})
