/*
 * Spanish labels for the creation menu and its group choice.
 */
import type { Texts } from '../measure.ts'

export const aiRoom: Texts['aiRoom'] = {
  menuTitle: 'Crear',
  menuSubtitle: 'Elige cómo quieres conversar',
  createGroup: 'Crear grupo',
  createGroupHint: 'Un grupo protegido normal',
}
