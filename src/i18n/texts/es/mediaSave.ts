/*
 * Spanish results for saving a file and copying a photo, each action having its own failure title
 * and hint.
 */
import type { Texts } from '../measure.ts'

export const mediaSave: Texts['mediaSave'] = {
  save: 'Guardar',
  saved: 'Guardado',
  copied: 'Copiado al portapapeles',
  copyErrorTitle: 'Foto no copiada',
  copyErrorHint: 'No se ha podido copiar la foto al portapapeles. Inténtalo de nuevo.',
  errorTitle: 'Archivo no guardado',
  errorHint: 'No se ha podido guardar el archivo. Inténtalo de nuevo.',
}
