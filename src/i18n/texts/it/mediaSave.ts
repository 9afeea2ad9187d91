/*
 * Italian wording for saving media or copying a photo, with separate failure texts for each of the
 * two.
 */
import type { Texts } from '../measure.ts'

export const mediaSave: Texts['mediaSave'] = {
  save: 'Salva',
  saved: 'Salvato',
  copied: 'Copiato negli appunti',
  copyErrorTitle: 'Foto non copiata',
  copyErrorHint: 'Non è stato possibile copiare la foto negli appunti. Riprova.',
  errorTitle: 'File non salvato',
  errorHint: 'Non è stato possibile salvare il file. Riprova.',
}
