import type { Texts } from '../index.ts'

export const aiRoom: Texts['aiRoom'] = {
  menuTitle: 'Erstellen',
  menuSubtitle: 'Wie möchtest du dich unterhalten?',
  createGroup: 'Gruppe erstellen',
  createGroupHint: 'Eine normale geschützte Gruppe',
}
