/*
 * Gives the German wording of the call history: how each call ended, and how entries are picked
 * and deleted.
 */
import type { Texts } from '../measure.ts'

/**
 * Each outcome has a second key ending in Video, so a new outcome needs both. In selected,
 * {{count}} is a token to be filled in: with 3 it reads "Ausgewählt: 3".
 */
export const callHistory: Texts['callHistory'] = {
  outgoing: 'Ausgehender Anruf',
  outgoingVideo: 'Ausgehender Videoanruf',
  incoming: 'Eingehender Anruf',
  incomingVideo: 'Eingehender Videoanruf',
  cancelled: 'Abgebrochener Anruf',
  cancelledVideo: 'Abgebrochener Videoanruf',
  declined: 'Abgelehnter Anruf',
  declinedVideo: 'Abgelehnter Videoanruf',
  failed: 'Fehlgeschlagener Anruf',
  failedVideo: 'Fehlgeschlagener Videoanruf',
  unanswered: 'Keine Antwort',
  unansweredVideo: 'Unbeantworteter Videoanruf',
  missed: 'Verpasster Anruf',
  missedVideo: 'Verpasster Videoanruf',
  callback: 'Zurückrufen',
  selected: 'Ausgewählt: {{count}}',
  selectHint: 'Tippe auf Anrufe, um sie auszuwählen',
  cancel: 'Auswahl aufheben',
  delete: 'Löschen',
  deleteTitle: 'Ausgewählte Anrufe löschen?',
  deleteHint:
    'Die Einträge verschwinden von deinen Geräten. Nachrichten und der Verlauf der anderen bleiben erhalten.',
  deleteError: 'Anrufe konnten nicht gelöscht werden. Prüfe deine Verbindung und versuche es erneut.',
}
