/*
 * English wording for finding people; the 2-character minimum is plain text and must match the
 * real search limit.
 */
import type { Texts } from '../measure.ts'

export const contacts: Texts['contacts'] = {
  title: 'Find your people',
  yourId: 'YOUR IDENTIFIER',
  ready: 'ready',
  openDirect: 'Tap to open a private chat',
  addGroup: 'Add to group',
  notFound: 'User not found',
  minChars: 'Enter at least 2 characters',
}
