/*
 * French labels for the creation menu and its group choice.
 */
import type { Texts } from '../measure.ts'

export const aiRoom: Texts['aiRoom'] = {
  menuTitle: 'Créer',
  menuSubtitle: 'Choisissez votre façon de discuter',
  createGroup: 'Créer un groupe',
  createGroupHint: 'Un groupe protégé classique',
}
