/*
 * Polish wording for choosing, changing and removing a profile or group photo, and for what can go
 * wrong.
 */
import type { Texts } from '../measure.ts'

/**
 * `tooLarge` spells out 6 MB itself, so it has to be kept in step with the real limit by hand.
 */
export const photos: Texts['photos'] = {
  profileTitle: 'Zdjęcie profilowe',
  groupTitle: 'Zdjęcie grupy',
  choose: 'Wybierz zdjęcie',
  change: 'Zmień zdjęcie',
  remove: 'Usuń zdjęcie',
  tooLarge: 'Zdjęcie jest za duże. Wybierz plik do 6 MB',
  readFailed: 'Nie udało się odczytać zdjęcia',
  saveFailed: 'Nie udało się zapisać zdjęcia',
  removeFailed: 'Nie udało się usunąć zdjęcia',
  noGroupPermission: 'Tylko właściciel lub administrator może zmienić zdjęcie grupy',
  uploadFailedTitle: 'Nie zapisano zdjęcia',
  groupCreatedWithoutPhoto:
    'Grupa została utworzona, ale nie udało się przesłać zdjęcia. Możesz dodać je później w informacjach o grupie.',
}
