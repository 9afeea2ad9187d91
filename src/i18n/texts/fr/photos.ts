/*
 * French wording for picking, changing and removing a profile or group photo, with a message for
 * each step that can fail.
 */
import type { Texts } from '../measure.ts'

/**
 * The 6 Mo in `tooLarge` is plain text, not read from the size check, so a new limit means editing
 * this sentence too.
 */
export const photos: Texts['photos'] = {
  profileTitle: 'Photo de profil',
  groupTitle: 'Photo du groupe',
  choose: 'Choisir une photo',
  change: 'Changer la photo',
  remove: 'Supprimer la photo',
  tooLarge: 'La photo est trop lourde. Choisissez un fichier de 6 Mo maximum',
  readFailed: 'Impossible de lire la photo',
  saveFailed: 'Impossible d’enregistrer la photo',
  removeFailed: 'Impossible de supprimer la photo',
  noGroupPermission: 'Seul le propriétaire ou un administrateur peut changer la photo du groupe',
  uploadFailedTitle: 'Photo non enregistrée',
  groupCreatedWithoutPhoto:
    'Le groupe a été créé, mais sa photo n’a pas pu être envoyée. Vous pourrez l’ajouter plus tard dans les infos du groupe.',
}
