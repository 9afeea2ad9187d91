/*
 * Turkish texts for jumping to an original message, with separate wording for unavailable and
 * failed to load.
 */
import type { Texts } from '../measure.ts'

export const chatNavigation: Texts['chatNavigation'] = {
  original: 'Asıl mesaj',
  openOriginal: 'Asıl mesaja git',
  unavailable: 'Bu mesaj silinmiş veya artık mevcut değil.',
  loadError: 'Mesaj yüklenemedi. Bağlantınızı kontrol edip tekrar deneyin.',
}
