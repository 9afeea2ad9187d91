/*
 * Portuguese texts for the call list: how a call ended, selecting calls and deleting them.
 */
import type { Texts } from '../measure.ts'

/**
 * Outcomes come in pairs, a plain key and one ending in Video. The count stands after a colon, as
 * in "Selecionadas: 3", so one wording fits any number without plural forms.
 */
export const callHistory: Texts['callHistory'] = {
  outgoing: 'Chamada efetuada',
  outgoingVideo: 'Videochamada efetuada',
  incoming: 'Chamada recebida',
  incomingVideo: 'Videochamada recebida',
  cancelled: 'Chamada cancelada',
  cancelledVideo: 'Videochamada cancelada',
  declined: 'Chamada recusada',
  declinedVideo: 'Videochamada recusada',
  failed: 'Chamada falhada',
  failedVideo: 'Videochamada falhada',
  unanswered: 'Sem resposta',
  unansweredVideo: 'Videochamada sem resposta',
  missed: 'Chamada perdida',
  missedVideo: 'Videochamada perdida',
  callback: 'Ligar de volta',
  selected: 'Selecionadas: {{count}}',
  selectHint: 'Toque nas chamadas para as selecionar',
  cancel: 'Cancelar seleção',
  delete: 'Eliminar',
  deleteTitle: 'Eliminar as chamadas selecionadas?',
  deleteHint:
    'Os registos desaparecem dos seus dispositivos. As mensagens e o histórico dos outros participantes são mantidos.',
  deleteError: 'Não foi possível eliminar as chamadas. Verifique a ligação e tente novamente.',
}
