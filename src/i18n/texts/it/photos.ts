/*
 * Italian wording for setting a profile or group photo, from choosing a file to failed reading,
 * saving or removal.
 */
import type { Texts } from '../measure.ts'

/**
 * `groupCreatedWithoutPhoto` reports a partial success: the group exists and only its photo is
 * missing.
 */
export const photos: Texts['photos'] = {
  profileTitle: 'Foto del profilo',
  groupTitle: 'Foto del gruppo',
  choose: 'Scegli foto',
  change: 'Cambia foto',
  remove: 'Rimuovi foto',
  tooLarge: 'La foto è troppo grande. Scegli un file fino a 6 MB',
  readFailed: 'Impossibile leggere la foto',
  saveFailed: 'Impossibile salvare la foto',
  removeFailed: 'Impossibile rimuovere la foto',
  noGroupPermission: 'Solo il proprietario o un amministratore può cambiare la foto del gruppo',
  uploadFailedTitle: 'Foto non salvata',
  groupCreatedWithoutPhoto:
    'Il gruppo è stato creato, ma la foto non è stata caricata. Puoi aggiungerla più tardi nelle informazioni del gruppo.',
}
