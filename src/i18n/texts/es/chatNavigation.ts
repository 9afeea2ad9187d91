/*
 * Spanish wording for jumping to an original message, telling a deleted or unavailable one from a
 * failed load.
 */
import type { Texts } from '../measure.ts'

export const chatNavigation: Texts['chatNavigation'] = {
  original: 'Mensaje original',
  openOriginal: 'Ir al mensaje original',
  unavailable: 'Este mensaje se ha eliminado o ya no está disponible.',
  loadError: 'No se ha podido cargar el mensaje. Comprueba tu conexión e inténtalo de nuevo.',
}
