/*
 * Ukrainian labels for the create menu and its group entry.
 */
import type { Texts } from '../measure.ts'

export const aiRoom: Texts['aiRoom'] = {
  menuTitle: 'Створити',
  menuSubtitle: 'Виберіть формат нового спілкування',
  createGroup: 'Створити групу',
  createGroupHint: 'Звичайна захищена група з учасниками',
}
