/*
 * Spanish words general enough for many screens, plus a general error and a disk-write failure.
 */
import type { Texts } from '../measure.ts'

export const common: Texts['common'] = {
  cancel: 'Cancelar',
  close: 'Cerrar',
  save: 'Guardar',
  back: 'Atrás',
  you: 'Tú',
  participant: 'Miembro',
  protected: 'protegido',
  error: 'Algo ha fallado',
  diskFailed: 'No se pudo escribir en el disco. Comprueba si queda espacio.',
}
