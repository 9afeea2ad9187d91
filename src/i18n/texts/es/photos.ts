/*
 * Spanish wording for choosing, changing and removing a profile or group photo, with a text for
 * each way it can fail.
 */
import type { Texts } from '../measure.ts'

/**
 * groupCreatedWithoutPhoto reports a partial success: the group exists, so the text points to
 * adding the photo later.
 */
export const photos: Texts['photos'] = {
  profileTitle: 'Foto de perfil',
  groupTitle: 'Foto del grupo',
  choose: 'Elegir foto',
  change: 'Cambiar foto',
  remove: 'Eliminar foto',
  tooLarge: 'La foto es demasiado grande. Elige un archivo de hasta 6 MB',
  readFailed: 'No se ha podido leer la foto',
  saveFailed: 'No se ha podido guardar la foto',
  removeFailed: 'No se ha podido eliminar la foto',
  noGroupPermission: 'Solo el propietario o un administrador puede cambiar la foto del grupo',
  uploadFailedTitle: 'Foto no guardada',
  groupCreatedWithoutPhoto:
    'El grupo se ha creado, pero no se ha podido subir la foto. Puedes añadirla más tarde en la información del grupo.',
}
