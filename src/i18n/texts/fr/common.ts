/*
 * French words general enough for many screens, plus a general error and a disk-write failure.
 */
import type { Texts } from '../measure.ts'

export const common: Texts['common'] = {
  cancel: 'Annuler',
  close: 'Fermer',
  save: 'Enregistrer',
  back: 'Retour',
  you: 'Vous',
  participant: 'Membre',
  protected: 'protégé',
  error: 'Un problème est survenu',
  diskFailed: 'Impossible d’écrire sur le disque. Vérifiez qu’il reste de la place.',
}
