/*
 * Pins down what `plainly` leaves alone, such as tabs, line feeds, CRLF and emoji, and what it
 * writes as numbers, such as a lone carriage return.
 */
import { expect, test } from 'vitest'
import { plainly } from './plainly.ts'

test.each([
  ['ls -la\n\techo "привет 👋"', 'ls -la\n\techo "привет 👋"'],
  ['line\r\nline', 'line\r\nline'],
  ['cat a # \u202Egnihton\u202C', 'cat a # \\u{202e}gnihton\\u{202c}'],
  ['rm\u200B -rf\u00A0/', 'rm\\u{200b} -rf\\u{a0}/'],
  ['ls\rrm', 'ls\\u{d}rm'],
  ['a\u3164b\u{E0041}', 'a\\u{3164}b\\u{e0041}'],
])('%j is shown as %j', (text, shown) => {
  expect(plainly(text)).toBe(shown)
})
