/*
 * Turkish texts for saving a file or copying a photo, with a separate error pair for each.
 */
import type { Texts } from '../measure.ts'

export const mediaSave: Texts['mediaSave'] = {
  save: 'Kaydet',
  saved: 'Kaydedildi',
  copied: 'Panoya kopyalandı',
  copyErrorTitle: 'Fotoğraf kopyalanamadı',
  copyErrorHint: 'Fotoğraf panoya kopyalanamadı. Tekrar deneyin.',
  errorTitle: 'Dosya kaydedilemedi',
  errorHint: 'Dosya kaydedilemedi. Tekrar deneyin.',
}
