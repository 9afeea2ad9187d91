import type { Texts } from '../index.ts'

export const stickers: Texts['stickers'] = {
  title: 'Стикери',
  recent: 'Нещодавні в чаті',
  empty: 'Тут з’являться надіслані стикери',
  sendError: 'Стикер не надіслано',
  retry: 'Спробуйте ще раз',
  unavailable: 'Стикер недоступний',
  message: 'Стикер',
  textTitle: 'Стикери з текстом',
  emojiTitle: 'Емодзі',
  search: 'Пошук стикерів',
  noResults: 'Нічого не знайдено',
  clearSearch: 'Очистити пошук',
  previewHint: 'Натисніть, щоб надіслати. Утримуйте, щоб переглянути',
}
