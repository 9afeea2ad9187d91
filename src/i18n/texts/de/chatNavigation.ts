/*
 * Gives the German wording for jumping to an original message.
 */
import type { Texts } from '../measure.ts'

/**
 * unavailable means the message is gone; loadError invites another try.
 */
export const chatNavigation: Texts['chatNavigation'] = {
  original: 'Ursprüngliche Nachricht',
  openOriginal: 'Zur ursprünglichen Nachricht',
  unavailable: 'Diese Nachricht wurde gelöscht oder ist nicht mehr verfügbar.',
  loadError: 'Nachricht konnte nicht geladen werden. Prüfe deine Verbindung und versuche es erneut.',
}
