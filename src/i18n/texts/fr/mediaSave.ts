/*
 * French results for saving a file and copying a photo, each action having its own failure title
 * and hint.
 */
import type { Texts } from '../measure.ts'

export const mediaSave: Texts['mediaSave'] = {
  save: 'Enregistrer',
  saved: 'Enregistré',
  copied: 'Copié dans le presse-papiers',
  copyErrorTitle: 'Photo non copiée',
  copyErrorHint: 'Impossible de copier la photo dans le presse-papiers. Réessayez.',
  errorTitle: 'Fichier non enregistré',
  errorHint: 'Impossible d’enregistrer le fichier. Réessayez.',
}
