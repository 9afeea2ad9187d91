/*
 * Gives the German wording of the main sections and the call list.
 */
import type { Texts } from '../measure.ts'

/**
 * empty means there are no calls yet; loadError means the list could not be read.
 */
export const navigation: Texts['navigation'] = {
  contacts: 'Kontakte',
  calls: 'Anrufe',
  settings: 'Einstellungen',
  empty: 'Noch keine Anrufe',
  emptyHint: 'Hier erscheinen deine eingehenden, ausgehenden und verpassten Anrufe.',
  loadError: 'Anrufe konnten nicht geladen werden. Prüfe deine Verbindung.',
  retry: 'Erneut versuchen',
  more: 'Mehr anzeigen',
  openChat: 'Chat öffnen',
  callError: 'Anruf konnte nicht gestartet werden',
}
