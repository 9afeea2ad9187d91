/*
 * Spanish call-history wording: outcome labels first, then the texts for selecting calls and
 * deleting their records.
 */
import type { Texts } from '../measure.ts'

/**
 * Every outcome needs a voice and a video form, as in outgoing and outgoingVideo. {{count}} keeps
 * its English name because it is a placeholder, not prose; filled with 3, the line reads
 * "Seleccionadas: 3".
 */
export const callHistory: Texts['callHistory'] = {
  outgoing: 'Llamada saliente',
  outgoingVideo: 'Videollamada saliente',
  incoming: 'Llamada entrante',
  incomingVideo: 'Videollamada entrante',
  cancelled: 'Llamada cancelada',
  cancelledVideo: 'Videollamada cancelada',
  declined: 'Llamada rechazada',
  declinedVideo: 'Videollamada rechazada',
  failed: 'Llamada fallida',
  failedVideo: 'Videollamada fallida',
  unanswered: 'Sin respuesta',
  unansweredVideo: 'Videollamada sin respuesta',
  missed: 'Llamada perdida',
  missedVideo: 'Videollamada perdida',
  callback: 'Devolver la llamada',
  selected: 'Seleccionadas: {{count}}',
  selectHint: 'Toca las llamadas para seleccionarlas',
  cancel: 'Cancelar selección',
  delete: 'Eliminar',
  deleteTitle: '¿Eliminar las llamadas seleccionadas?',
  deleteHint:
    'Los registros desaparecerán de tus dispositivos. Los mensajes y el historial de los demás participantes se conservarán.',
  deleteError: 'No se han podido eliminar las llamadas. Comprueba tu conexión e inténtalo de nuevo.',
}
