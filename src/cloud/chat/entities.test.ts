/*
 * Checks how formatted text is cut into spans for display and how its formatting is carried over
 * an edit. The helpers build entities and flatten spans into plain rows, so that an expectation
 * reads as text, styles and address.
 */
import { expect, test } from 'vitest'
import type { CloudMessageEntity } from '../../../supabase/functions/_cloud/contract.ts'
import { formattingAfterEdit, spansOf } from './entities.ts'

const stretch = (type: CloudMessageEntity['type'], offset: number, length: number, url?: string) => ({
  type,
  offset,
  length,
  ...(url && { url }),
})

const written = (text: string, entities: CloudMessageEntity[]) =>
  spansOf({ text, entities }).map((span) => [span.text, [...span.styles].join(' '), span.url])

test('stretches that overlap are cut into pieces of one look', () => {
  const link = 'https://tropy.example/mayak'
  expect(written('Карта троп', [stretch('bold', 0, 8), stretch('link', 6, 4, link)])).toEqual([
    ['Карта ', 'bold', undefined],
    ['тр', 'bold link', link],
    ['оп', 'link', link],
  ])
  expect(written('', [])).toEqual([])
})

test('what strangers send can neither break the text nor open anything but web pages', () => {
  // The text has five characters: bold from -5 for 7 is clamped to 0–2, italic to 3–5. Fractions,
  // NaN and a start beyond the end are dropped. The link keeps its style but loses its address.
  const entities = [
    stretch('bold', -5, 7),
    stretch('italic', 3, 1e9),
    stretch('code', 0.5, 2),
    stretch('underline', Number.NaN, 1),
    stretch('pre', 9, 4),
    stretch('link', 2, 1, 'javascript:alert(1)'),
  ]
  expect(written('абвгд', entities)).toEqual([
    ['аб', 'bold', undefined],
    ['в', 'link', undefined],
    ['гд', 'italic', undefined],
  ])
})

test.each([
  ['words added before it', 'Сегодня в семь: карта троп', 'карта'],
  ['words added right before it', 'Ну карта троп', 'карта'],
  ['words added right after it', 'карта!! троп', 'карта'],
  ['a change within it', 'каррта троп', 'каррта'],
  ['its first letters replaced', 'Старта троп', 'Старта'],
  ['a change beyond it', 'карта озёр', 'карта'],
  ['the word itself gone', ' троп', undefined],
])('formatting stays with its word after %s', (_, after, formatted) => {
  // For "Старта троп" the shared ending leaves only the first letter as changed, and one character
  // is added: the end moves from 5 to 6, the start stays at 0.
  const before = { text: 'карта троп', entities: [stretch('italic', 0, 5)] }
  const [kept] = formattingAfterEdit(before, after)
  expect(kept && after.slice(kept.offset, kept.offset + kept.length)).toBe(formatted)
})
