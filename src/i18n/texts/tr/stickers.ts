/*
 * Turkish texts for picking, searching and sending stickers.
 */
import type { Texts } from '../measure.ts'

/**
 * The empty text speaks of stickers not sent yet, noResults of a search that found nothing.
 * Tapping sends, holding previews.
 */
export const stickers: Texts['stickers'] = {
  title: 'Çıkartmalar',
  recent: 'Bu sohbette son kullanılanlar',
  empty: 'Gönderdiğiniz çıkartmalar burada görünecek',
  sendError: 'Çıkartma gönderilemedi',
  retry: 'Lütfen tekrar deneyin',
  unavailable: 'Çıkartma kullanılamıyor',
  message: 'Çıkartma',
  textTitle: 'Yazılı çıkartmalar',
  emojiTitle: 'Emoji',
  search: 'Çıkartma ara',
  noResults: 'Çıkartma bulunamadı',
  clearSearch: 'Aramayı temizle',
  previewHint: 'Göndermek için dokunun. Önizlemek için basılı tutun',
}
