/*
 * Turkish words for general use, such as button labels, plus a general and a disk write error.
 */
import type { Texts } from '../measure.ts'

export const common: Texts['common'] = {
  cancel: 'İptal',
  close: 'Kapat',
  save: 'Kaydet',
  back: 'Geri',
  you: 'Siz',
  participant: 'Üye',
  protected: 'korumalı',
  error: 'Bir sorun oluştu',
  diskFailed: 'Diske yazılamadı. Diskte yer olup olmadığını kontrol edin.',
}
