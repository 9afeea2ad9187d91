/*
 * Ukrainian texts for saving a file or copying a photo, with a separate error pair for each.
 */
import type { Texts } from '../measure.ts'

export const mediaSave: Texts['mediaSave'] = {
  save: 'Зберегти',
  saved: 'Збережено',
  copied: 'Скопійовано в буфер',
  copyErrorTitle: 'Фото не скопійовано',
  copyErrorHint: 'Не вдалося додати фото до буфера обміну. Спробуйте ще раз.',
  errorTitle: 'Файл не збережено',
  errorHint: 'Не вдалося зберегти файл. Спробуйте ще раз.',
}
