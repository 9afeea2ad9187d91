/*
 * Gives the German wording of the menu for creating a group.
 */
import type { Texts } from '../measure.ts'

export const aiRoom: Texts['aiRoom'] = {
  menuTitle: 'Erstellen',
  menuSubtitle: 'Wie möchtest du dich unterhalten?',
  createGroup: 'Gruppe erstellen',
  createGroupHint: 'Eine normale geschützte Gruppe',
}
