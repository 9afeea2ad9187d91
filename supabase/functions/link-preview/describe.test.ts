/*
 * Pins down how `describe` reads titles and card data from untidy HTML, how `decode` picks an
 * encoding, and that neither long nor broken markup makes `describe` slow.
 */
import { expect, test } from 'vitest'
import { decode, describe } from './describe.ts'

// `toEqual` passes over undefined keys, so `image` is left out where there is none. In the last
// case the emoji takes two units, 240 and 241; a cut after 240 would keep half of it.
test.each([
  [
    'what the page says for cards, in any order of attributes',
    `<title>Плохо</title><meta content='Кот &amp; &#171;пёс&#xBB;' property="og:title"><meta name=description content="О котах">
    <meta property="og:site_name" content="Звери"><meta property="og:image" content="/кот.png"><meta property="og:type" content="video.movie">`,
    { title: 'Кот & «пёс»', description: 'О котах', siteName: 'Звери', image: '/кот.png', isVideo: true },
  ],
  [
    'the bare title, not one inside a script',
    `<script>"<title>script</title>"</script><title>\n  Просто\n страница </title>`,
    { title: 'Просто страница', description: '', siteName: '', isVideo: false },
  ],
  [
    'also behind a quote too many',
    `<meta name="x" content="12" TV"><!-- <title>Нет</title> --><meta property="og:title" content="a > b">`,
    { title: 'a > b', description: '', siteName: '', isVideo: false },
  ],
  [
    'no half letter at the cut',
    `<title>${'x'.repeat(239)}😀</title>`,
    { title: 'x'.repeat(239), description: '', siteName: '', isVideo: false },
  ],
])('%s', (_, html, expected) => expect(describe(html)).toEqual(expected))

test.each([
  ['text/html; charset=windows-1251', ''],
  ['text/html', '<meta charset="windows-1251">'],
])('old pages in Cyrillic are read by their encoding', (type, start) => {
  // The header names the encoding in one case, only the page itself in the other. `start` is plain
  // ASCII and reads the same either way.
  const bytes = Buffer.concat([Buffer.from(start), Buffer.from([0xcf, 0xf0, 0xe8, 0xe2, 0xe5, 0xf2])])
  expect(decode(bytes, type)).toBe(`${start}Привет`)
})

test('a page that is made to keep the service busy is read as fast as any other', () => {
  // Openings that are never closed, which tempt a parser to search to the end from every one.
  const traps = [
    '<script>',
    '<!--',
    '<title',
    '<title>',
    '<meta a="',
    '<meta "',
    '<meta a=',
    '<meta a',
    'a ',
    '&',
    ' ',
  ]
  // Processor time, not the clock, so a busy machine doesn't fail the test.
  const before = process.cpuUsage()
  for (const trap of traps) {
    // About a million characters each: "<script>" has 8, so it is repeated 125,000 times. Then the
    // same again inside a tag.
    describe(trap.repeat(1_000_000 / trap.length))
    describe(`<meta ${trap.repeat(1_000_000 / trap.length)}>`)
  }
  const { user } = process.cpuUsage(before)
  // Microseconds become seconds; the limit holds for all 22 calls together.
  expect(user / 1e6).toBeLessThan(8) // seconds; each of them took minutes
})
