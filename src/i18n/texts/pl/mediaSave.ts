/*
 * Polish wording for saving media and copying a photo, where each action has its own error title
 * and hint.
 */
import type { Texts } from '../measure.ts'

export const mediaSave: Texts['mediaSave'] = {
  save: 'Zapisz',
  saved: 'Zapisano',
  copied: 'Skopiowano do schowka',
  copyErrorTitle: 'Nie skopiowano zdjęcia',
  copyErrorHint: 'Nie udało się skopiować zdjęcia do schowka. Spróbuj ponownie.',
  errorTitle: 'Nie zapisano pliku',
  errorHint: 'Nie udało się zapisać pliku. Spróbuj ponownie.',
}
