/*
 * French section names and call-list texts; empty says there are no calls yet, while loadError
 * asks the user to check the connection, so the two must stay distinct.
 */
import type { Texts } from '../measure.ts'

export const navigation: Texts['navigation'] = {
  contacts: 'Contacts',
  calls: 'Appels',
  settings: 'Réglages',
  empty: 'Aucun appel pour l’instant',
  emptyHint: 'Vos appels entrants, sortants et manqués apparaîtront ici.',
  loadError: 'Impossible de charger les appels. Vérifiez votre connexion.',
  retry: 'Réessayer',
  more: 'Afficher plus',
  openChat: 'Ouvrir la discussion',
  callError: 'Impossible de lancer l’appel',
}
