/*
 * Turkish texts for choosing, changing and removing profile and group photos.
 */
import type { Texts } from '../measure.ts'

/**
 * The 6 MB in tooLarge is plain text and won't follow a changed limit. The last text says the
 * group exists although its photo failed to upload.
 */
export const photos: Texts['photos'] = {
  profileTitle: 'Profil fotoğrafı',
  groupTitle: 'Grup fotoğrafı',
  choose: 'Fotoğraf seç',
  change: 'Fotoğrafı değiştir',
  remove: 'Fotoğrafı kaldır',
  tooLarge: 'Fotoğraf çok büyük. En fazla 6 MB’lık bir dosya seçin',
  readFailed: 'Fotoğraf okunamadı',
  saveFailed: 'Fotoğraf kaydedilemedi',
  removeFailed: 'Fotoğraf kaldırılamadı',
  noGroupPermission: 'Grup fotoğrafını yalnızca grubun sahibi veya bir yönetici değiştirebilir',
  uploadFailedTitle: 'Fotoğraf kaydedilmedi',
  groupCreatedWithoutPhoto:
    'Grup oluşturuldu ancak fotoğrafı yüklenemedi. Daha sonra grup bilgilerinden ekleyebilirsiniz.',
}
