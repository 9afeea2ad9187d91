/*
 * French wording for jumping to an original message, with a missing message kept distinct from a
 * failed load.
 */
import type { Texts } from '../measure.ts'

export const chatNavigation: Texts['chatNavigation'] = {
  original: 'Message d’origine',
  openOriginal: 'Aller au message d’origine',
  unavailable: 'Ce message a été supprimé ou n’est plus disponible.',
  loadError: 'Impossible de charger le message. Vérifiez votre connexion et réessayez.',
}
