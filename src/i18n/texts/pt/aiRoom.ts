/*
 * Portuguese labels for the create menu and its group entry.
 */
import type { Texts } from '../measure.ts'

export const aiRoom: Texts['aiRoom'] = {
  menuTitle: 'Criar',
  menuSubtitle: 'Escolha como quer conversar',
  createGroup: 'Criar grupo',
  createGroupHint: 'Um grupo protegido normal',
}
