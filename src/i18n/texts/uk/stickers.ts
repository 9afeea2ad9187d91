/*
 * Ukrainian wording for stickers, typed by the `stickers` group of `Texts`. Each entry is a fixed
 * sentence without `{{…}}` placeholders, so none depends on passed values.
 */
import type { Texts } from '../measure.ts'

export const stickers: Texts['stickers'] = {
  title: 'Стікери',
  recent: 'Нещодавні в чаті',
  empty: 'Тут з’являться надіслані стікери',
  sendError: 'Стікер не надіслано',
  retry: 'Спробуйте ще раз',
  unavailable: 'Стікер недоступний',
  message: 'Стікер',
  textTitle: 'Стікери з текстом',
  emojiTitle: 'Емодзі',
  search: 'Пошук стікерів',
  noResults: 'Нічого не знайдено',
  clearSearch: 'Очистити пошук',
  previewHint: 'Натисніть, щоб надіслати. Утримуйте, щоб переглянути',
}
