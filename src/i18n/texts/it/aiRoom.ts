/*
 * Italian wording for the create menu and its group entry.
 */
import type { Texts } from '../measure.ts'

export const aiRoom: Texts['aiRoom'] = {
  menuTitle: 'Crea',
  menuSubtitle: 'Scegli come vuoi conversare',
  createGroup: 'Crea gruppo',
  createGroupHint: 'Un normale gruppo protetto',
}
