/*
 * Tests how message texts are cut into links, blocks and inline marks, and hands long texts of
 * awkward, repeated pieces to growsWithText to see that the cutting keeps pace with them.
 */
import { expect, test } from 'vitest'

import { growsWithText } from '../../../lib/testing/growth.ts'
import { inlineSpans, parseMessageBlocks } from './blocks.ts'
import { splitLinks } from './links.ts'

test.each([
  ['Смотри tropy.example/mayak.', 'tropy.example/mayak', 'https://tropy.example/mayak'],
  ['(www.example.org/a?b=1)', 'www.example.org/a?b=1', 'https://www.example.org/a?b=1'],
  ['HTTPS://EXAMPLE.ORG, да', 'HTTPS://EXAMPLE.ORG', 'HTTPS://EXAMPLE.ORG'],
  ['пиши на anna@mail.example!', 'mail.example', 'https://mail.example'],
  ['http://localhost:3000/путь', 'http://localhost:3000/путь', 'http://localhost:3000/путь'],
  ['версия 1.0.17', undefined, undefined],
  ['1.1.1www.a', 'www.a', 'https://www.a'],
  ['javascript:alert(1)', undefined, undefined],
  ['', undefined, undefined],
])('links in "%s"', (text, link, url) => {
  const spans = splitLinks(text)
  // Nothing may be lost or doubled on the way, and the empty text must hold too: it comes back as
  // a single span without a url.
  expect(spans.map((span) => span.text).join('')).toBe(text)
  const found = spans.find((span) => span.url)
  expect([found?.text, found?.url]).toEqual([link, url])
})

const wide = (length: number) => ' '.repeat(length)
test.each<[string, (text: string) => unknown, (length: number) => string]>([
  ['labels without a domain', splitLinks, (length) => 'a.'.repeat(length)],
  ['hyphens', splitLinks, (length) => 'a-'.repeat(length)],
  ['marks before the end', splitLinks, (length) => `www.${'!'.repeat(length)}a`],
  ['a heading with another line in it', parseMessageBlocks, (length) => `#${wide(length)}a\u2028a`],
  ['a list', parseMessageBlocks, (length) => `-${wide(length)}a\u2028a`],
  ['empty lines of code', parseMessageBlocks, (length) => `\`\`\`\n${'\n'.repeat(length)}a`],
  ['marks without a pair', inlineSpans, (length) => '**a__b`'.repeat(length)],
])('no text can hold the window up: %s', (_, search, textOf) => {
  expect(growsWithText(search, textOf)).toBe(true)
})

// "- Итоги:" is a heading because the label form is tried before the bullet. Four "#" are one too
// many, "2.пирог" lacks the blank after its dot, and a fence that is left open still gives its
// code at the end.
test.each([
  ['один\r\nдва\n\nтри', ['paragraph один два', 'paragraph три']],
  ['### План\n#### нет', ['heading План', 'paragraph #### нет']],
  [
    '- Итоги:\n- чай\n2) пирог\n2.пирог',
    ['heading - Итоги:', 'bullet чай', 'number пирог', 'paragraph 2.пирог'],
  ],
  ['> слово\n>', ['quote слово', 'paragraph >']],
  ['до\n```js\n  a = 1\n\n# b', ['paragraph до', 'code   a = 1\n\n# b']],
  ['', ['paragraph ']],
])('the form of %j', (text, blocks) =>
  expect(parseMessageBlocks(text).map(({ kind, text: words }) => `${kind} ${words}`)).toEqual(blocks),
)

// "Важно:" turns bold because the text has no marks; the marks in the second text switch that rule
// off for "Я:". A "**" without its pair stays as written.
test.each([
  ['Важно: чай', ['bold Важно:', ' чай']],
  ['Я: **да** и `нет`', ['Я: ', 'bold да', ' и ', 'code нет']],
  ['два ** без пары', ['два ** без пары']],
])('marks in "%s"', (text, spans) =>
  expect(inlineSpans(text).map(({ text: words, style }) => (style ? `${style} ${words}` : words))).toEqual(
    spans,
  ),
)
