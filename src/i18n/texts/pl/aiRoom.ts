/*
 * Polish wording for the create menu and its group entry.
 */
import type { Texts } from '../measure.ts'

export const aiRoom: Texts['aiRoom'] = {
  menuTitle: 'Utwórz',
  menuSubtitle: 'Wybierz rodzaj rozmowy',
  createGroup: 'Utwórz grupę',
  createGroupHint: 'Zwykła chroniona grupa',
}
