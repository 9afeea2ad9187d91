/*
 * Pins down the edges of the rules for names, numbers, logins and passwords, mostly where Unicode
 * or a length limit decides.
 */
import { expect, test } from 'vitest'

import { loginVariants, phoneNumber, profileNameParts, validateProfilePassword } from './index.ts'

// Two names of 40 letters fail because the space between them makes 81. U+3164 counts as a letter,
// yet shows nothing.
test.each([
  ['  Анна \t Мария ', ' ', 'Анна Мария'],
  ['и\u0306', 'Б', 'й Б'],
  ['я'.repeat(80), '', 'я'.repeat(80)],
  ['я'.repeat(40), 'я'.repeat(40), undefined],
  ['Анна\u200b', '', undefined],
  ['   ', 'Ветрова', undefined],
  ['\u3164', '', undefined],
])('"%s" and "%s" make the name "%s"', (first, last, name) => {
  if (name) expect(profileNameParts(first, last).displayName).toBe(name)
  else expect(() => profileNameParts(first, last)).toThrow('invalid_name')
})

// The last one has 42 characters as typed, over the limit of 40, though its digits alone would do.
test.each([
  ['+7 (912) 345-67-89', '+79123456789'],
  ['+0 912 345 67 89', undefined],
  [`+7${' '.repeat(30)}9123456789`, undefined],
])('"%s" is the number %s', (typed, number) => expect(phoneNumber(typed)).toBe(number))

test('variants of a taken login fit the field', () => {
  // 19 letters, "_" and four digits are exactly 24.
  expect(loginVariants('Abcdefghijklmnopqrstuvwx', 0.9999)).toEqual([
    'abcdefghijklmnopqrs_999',
    'abcdefghijklmnopqrs_1000',
    'abcdefghijklmnopqrs_1001',
  ])
  expect(loginVariants('anna___', 0)[0]).toBe('anna_100')
})

test('a password is measured as it is stored', () => {
  expect(() => validateProfilePassword('ﬃﬃﬃ')).not.toThrow() // three letters that stand for nine
  expect(() => validateProfilePassword('е\u0308'.repeat(7))).toThrow()
})
