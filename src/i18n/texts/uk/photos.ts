/*
 * Ukrainian texts for choosing, changing and removing profile and group photos.
 */
import type { Texts } from '../measure.ts'

/**
 * The 6 MB limit is part of the wording, so a new limit means editing it here. The last text
 * reports a group created without its photo.
 */
export const photos: Texts['photos'] = {
  profileTitle: 'Фото профілю',
  groupTitle: 'Фото групи',
  choose: 'Вибрати фото',
  change: 'Змінити фото',
  remove: 'Видалити фото',
  tooLarge: 'Фото завелике. Виберіть файл до 6 МБ',
  readFailed: 'Не вдалося прочитати фото',
  saveFailed: 'Не вдалося зберегти фото',
  removeFailed: 'Не вдалося видалити фото',
  noGroupPermission: 'Лише власник або адміністратор може змінювати фото групи',
  uploadFailedTitle: 'Фото не збережено',
  groupCreatedWithoutPhoto:
    'Групу створено, але фото не завантажилося. Його можна додати пізніше в інформації про групу.',
}
