/*
 * Checks that inserting and erasing follow the draft's caret and count in whole signs, since the
 * family here has eight UTF-16 units and the flag four.
 */
import { expect, test } from 'vitest'

import { createLayers } from '../../layers.ts'
import { createDraft } from '../draft.ts'
import { createExpression } from './expression.ts'

test('signs go where somebody writes, and one press takes a whole one away', () => {
  const layers = createLayers()
  const draft = createDraft({ layers })
  const expression = createExpression({ layers, draft })
  const text = () => draft.store.getState().text

  // The caret at 8 stands right after "у озера " and before the family.
  draft.type('у озера 👨‍👩‍👧 и 🇺🇦', 8)
  expression.insert('🔥')
  expect(text()).toBe('у озера 🔥👨‍👩‍👧 и 🇺🇦')
  draft.caretMoved(text().length)
  expression.erase()
  draft.caretMoved('у озера 🔥👨‍👩‍👧'.length)
  expression.erase()
  expect(text()).toBe('у озера 🔥 и ')
  // Marks "у озера", so this erase removes the range instead of one sign.
  draft.caretMoved(0, 7)
  expression.erase()
  expression.erase() // nothing stands before the caret
  expect(text()).toBe(' 🔥 и ')
})
