/*
 * Spanish section names and call-list texts; empty says there are no calls yet, while loadError
 * says they could not be fetched, so the two are not interchangeable.
 */
import type { Texts } from '../measure.ts'

export const navigation: Texts['navigation'] = {
  contacts: 'Contactos',
  calls: 'Llamadas',
  settings: 'Ajustes',
  empty: 'Aún no hay llamadas',
  emptyHint: 'Aquí aparecerán tus llamadas entrantes, salientes y perdidas.',
  loadError: 'No se han podido cargar las llamadas. Comprueba tu conexión.',
  retry: 'Reintentar',
  more: 'Mostrar más',
  openChat: 'Abrir chat',
  callError: 'No se ha podido iniciar la llamada',
}
