/*
 * English labels for a creation menu whose one listed choice is a group.
 */
import type { Texts } from '../measure.ts'

export const aiRoom: Texts['aiRoom'] = {
  menuTitle: 'Create',
  menuSubtitle: 'Choose a conversation format',
  createGroup: 'Create group',
  createGroupHint: 'A regular protected group with participants',
}
