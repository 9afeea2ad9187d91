/*
 * Italian wording for jumping to an original message, including when it is gone or fails to load.
 */
import type { Texts } from '../measure.ts'

export const chatNavigation: Texts['chatNavigation'] = {
  original: 'Messaggio originale',
  openOriginal: 'Vai al messaggio originale',
  unavailable: 'Questo messaggio è stato eliminato o non è più disponibile.',
  loadError: 'Impossibile caricare il messaggio. Controlla la connessione e riprova.',
}
