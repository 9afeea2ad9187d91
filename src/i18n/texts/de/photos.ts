/*
 * Gives the German wording for choosing, changing and removing profile and group photos.
 */
import type { Texts } from '../measure.ts'

/**
 * The 6 MB limit is written into tooLarge. groupCreatedWithoutPhoto reports a partial success: the
 * group exists, and just the photo is missing.
 */
export const photos: Texts['photos'] = {
  profileTitle: 'Profilfoto',
  groupTitle: 'Gruppenfoto',
  choose: 'Foto auswählen',
  change: 'Foto ändern',
  remove: 'Foto entfernen',
  tooLarge: 'Das Foto ist zu groß. Wähle eine Datei mit höchstens 6 MB',
  readFailed: 'Foto konnte nicht gelesen werden',
  saveFailed: 'Foto konnte nicht gespeichert werden',
  removeFailed: 'Foto konnte nicht entfernt werden',
  noGroupPermission: 'Nur Besitzer oder Admins können das Gruppenfoto ändern',
  uploadFailedTitle: 'Foto nicht gespeichert',
  groupCreatedWithoutPhoto:
    'Die Gruppe wurde erstellt, aber das Foto konnte nicht hochgeladen werden. Du kannst es später in der Gruppeninfo hinzufügen.',
}
