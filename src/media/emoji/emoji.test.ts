/*
 * Checks how a text is recognised as one emoji, which key it gets, and that the picker's emoji all
 * pass that test and have pictures. The counts at the end are tied to the picker's list and the
 * files present, so a change to either may need new numbers.
 */
import { expect, test } from 'vitest'

import { artworkOf } from './artwork.ts'
import { emojiKey, standaloneEmoji } from './keys.ts'
import { emojiCategories } from './picker/emojiCategories.ts'

test.each<[what: string, text: string, key: string | undefined]>([
  ['with room around it', ' 😀 \n', '1f600'],
  ['with and without a request for colour', '❤️', '2764'],
  ['with and without a request for colour', '❤', '2764'],
  ['a keycap typed in short', '#\u20E3', '23_20e3'],
  ['joined in short', '🏳\u200D🌈', '1f3f3_200d_1f308'],
  ['with a tone', '👍🏻', '1f44d_1f3fb'],
  ['the longest flag', '🏴󠁧󠁢󠁥󠁮󠁧󠁿', '1f3f4_e0067_e0062_e0065_e006e_e0067_e007f'],
  ['two of them', '😀😀', undefined],
  ['with a word', '👍 да', undefined],
  ['a tone alone', '🏻', undefined],
  ['half a flag', '🇺', undefined],
  ['a digit', '7', undefined],
  ['asked for as a letter', '☺\uFE0E', undefined],
  ['nothing', ' ', undefined],
])('one emoji alone: %s %j', (_what, text, key) => {
  const emoji = standaloneEmoji(text)
  // Undefined passes through for a text that isn't one emoji, so both kinds of case share this
  // line.
  expect(emoji && emojiKey(emoji)).toBe(key)
})

test('every emoji of the picker is known as one and has a picture of its own', () => {
  const emojis = emojiCategories.flatMap((category) => category.emojis)
  // Lists the offenders by name when it fails. An empty entry, left by a doubled space in the
  // list, is caught here too.
  expect(emojis.filter((emoji) => standaloneEmoji(emoji) !== emoji || !artworkOf(emoji))).toEqual([])
  // Counts distinct addresses, so two emoji that shared a picture would count once.
  expect(new Set(emojis.map((emoji) => artworkOf(emoji)!.still)).size).toBe(336)
  expect(emojis.filter((emoji) => artworkOf(emoji)!.moving)).toHaveLength(209)
})
