/*
 * Covers the rules of the endpoint form: what may be saved, what is trimmed, and how a service
 * error becomes the key of a text.
 */
import { expect, test } from 'vitest'
import { canSaveProvider, providerErrorKey, trimmed } from './connectionForm.ts'

/**
 * Passes as it stands, its key being exactly the shortest allowed length, so a row below fails
 * through its own change alone.
 */
const form = {
  displayName: 'Мой',
  baseUrl: 'https://models.example/v1',
  modelId: 'small',
  apiKey: '12345678',
}

// The last key is nine characters as typed but seven without its blanks, one short of eight.
test.each([
  ['is whole', {}, true],
  ['has its scheme in capitals', { baseUrl: ' HTTPS://models.example' }, true],
  ['would send the key in the open', { baseUrl: 'http://models.example' }, false],
  ['has a name of blanks', { displayName: '  ' }, false],
  ['has a key that only blanks make long enough', { apiKey: ' 1234567 ' }, false],
])('an endpoint that %s', (_, change, expected) => {
  expect(canSaveProvider({ ...form, ...change })).toBe(expected)
})

test('a key keeps its blanks, everything else loses them', () => {
  const typed = { displayName: ' Мой ', baseUrl: ` ${form.baseUrl}`, modelId: 'small ', apiKey: ' 12345678 ' }
  expect(trimmed(typed)).toEqual({ ...form, apiKey: ' 12345678 ' })
})

// The first message has text on both sides of the code, which must be found all the same.
test.each([
  ['Error: PROVIDER_REJECTED_401 (models.example)', 'rejected'],
  ['PROVIDER_URL_PRIVATE', 'privateUrl'],
  ['Failed to fetch', 'generic'],
])('%s is told as %s', (message, key) => expect(providerErrorKey(new Error(message))).toBe(key))
