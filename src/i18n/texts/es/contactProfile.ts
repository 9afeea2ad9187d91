/*
 * Spanish wording for a profile view: copying the username, last activity and privacy notes.
 */
import type { Texts } from '../measure.ts'

/**
 * The colon ending lastSeen leads into a value, so it should survive any rewording.
 */
export const contactProfile: Texts['contactProfile'] = {
  title: 'Perfil',
  message: 'Mensaje',
  copy: 'Copiar nombre de usuario',
  copied: 'Copiado',
  copyFailed: 'No se ha podido copiar el nombre de usuario',
  lastSeen: 'Última actividad:',
  privacy: 'Privacidad',
  privateChat: 'Chat privado protegido',
  secureHint: 'Los mensajes y archivos se cifran en tus dispositivos antes de enviarse.',
  notFound: 'Perfil no encontrado',
}
