/*
 * Checks that a short name stays whole and a long one keeps 35 letters, an ellipsis and the last
 * 12, with an emoji counted as one letter.
 */
import { expect, test } from 'vitest'
import { shortFileName } from './shortFileName.ts'

test.each([
  ['a short one', 'Смета.pdf', 'Смета.pdf'],
  [
    'a long one',
    'Договор аренды помещения на Садовой с приложениями, вторая редакция (3).docx',
    'Договор аренды помещения на Садовой…ция (3).docx',
  ],
  ['one of emoji', `${'🍋'.repeat(60)}.png`, `${'🍋'.repeat(35)}…${'🍋'.repeat(8)}.png`],
])('%s tells what kind of file it is', (_, name, short) => expect(shortFileName(name)).toBe(short))
