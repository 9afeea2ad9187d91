/*
 * French call-history wording: outcome labels, then the texts for selecting calls and deleting
 * their records.
 */
import type { Texts } from '../measure.ts'

/**
 * The noun in selected avoids agreement with the number, so "Sélection : 1" and "Sélection : 3"
 * both read well. Apostrophes are typographic because a straight one would end the single-quoted
 * string.
 */
export const callHistory: Texts['callHistory'] = {
  outgoing: 'Appel sortant',
  outgoingVideo: 'Appel vidéo sortant',
  incoming: 'Appel entrant',
  incomingVideo: 'Appel vidéo entrant',
  cancelled: 'Appel annulé',
  cancelledVideo: 'Appel vidéo annulé',
  declined: 'Appel refusé',
  declinedVideo: 'Appel vidéo refusé',
  failed: 'Échec de l’appel',
  failedVideo: 'Échec de l’appel vidéo',
  unanswered: 'Pas de réponse',
  unansweredVideo: 'Appel vidéo sans réponse',
  missed: 'Appel manqué',
  missedVideo: 'Appel vidéo manqué',
  callback: 'Rappeler',
  selected: 'Sélection : {{count}}',
  selectHint: 'Touchez les appels pour les sélectionner',
  cancel: 'Annuler la sélection',
  delete: 'Supprimer',
  deleteTitle: 'Supprimer les appels sélectionnés ?',
  deleteHint:
    'Ils disparaîtront de vos appareils. Les messages et l’historique des autres participants seront conservés.',
  deleteError: 'Impossible de supprimer les appels. Vérifiez votre connexion et réessayez.',
}
