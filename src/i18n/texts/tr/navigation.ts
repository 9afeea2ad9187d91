/*
 * Turkish texts for the main sections and the call list.
 */
import type { Texts } from '../measure.ts'

/**
 * No calls yet and calls that failed to load are worded apart.
 */
export const navigation: Texts['navigation'] = {
  contacts: 'Rehber',
  calls: 'Aramalar',
  settings: 'Ayarlar',
  empty: 'Henüz arama yok',
  emptyHint: 'Gelen, giden ve cevapsız aramalarınız burada görünecek.',
  loadError: 'Aramalar yüklenemedi. Bağlantınızı kontrol edin.',
  retry: 'Tekrar dene',
  more: 'Daha fazla göster',
  openChat: 'Sohbeti aç',
  callError: 'Arama başlatılamadı',
}
