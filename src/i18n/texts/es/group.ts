/*
 * Spanish wording for a group's info view, including its encryption note and participant list.
 */
import type { Texts } from '../measure.ts'

/**
 * syncing tells the reader that the list can lag until participants connect.
 */
export const group: Texts['group'] = {
  about: 'Información del grupo',
  private: 'GRUPO PROTEGIDO',
  secureChat: 'Conversación privada del grupo',
  secureChatHint:
    'Los mensajes y archivos se cifran en los dispositivos de los participantes antes de enviarse.',
  participants: 'Participantes',
  notFound: 'Grupo no encontrado',
  backToChats: 'Volver a los chats',
  syncing: 'La lista se actualiza cuando los participantes se conectan.',
}
