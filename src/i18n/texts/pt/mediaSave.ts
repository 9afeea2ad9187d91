/*
 * Portuguese texts for saving a file or copying a photo.
 */
import type { Texts } from '../measure.ts'

/**
 * Copying and saving fail with separate title and hint pairs.
 */
export const mediaSave: Texts['mediaSave'] = {
  save: 'Guardar',
  saved: 'Guardado',
  copied: 'Copiado para a área de transferência',
  copyErrorTitle: 'Foto não copiada',
  copyErrorHint: 'Não foi possível copiar a foto para a área de transferência. Tente novamente.',
  errorTitle: 'Ficheiro não guardado',
  errorHint: 'Não foi possível guardar o ficheiro. Tente novamente.',
}
