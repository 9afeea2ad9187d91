/*
 * English headings for the nine emoji categories, one key for each, with no placeholders to fill.
 */
import type { Texts } from '../measure.ts'

export const emojiPicker: Texts['emojiPicker'] = {
  faces: 'Faces and emotions',
  people: 'People and gestures',
  nature: 'Animals and nature',
  food: 'Food and drink',
  travel: 'Travel and places',
  activity: 'Activities',
  objects: 'Objects',
  symbols: 'Symbols',
  flags: 'Flags',
}
